#include "Classes/UI/Heroes/HeroFrame_Preference.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {
enum : uint32_t { TextTitle = 34863, TextCount = 34864, TextTip = 34865 };
constexpr int Rows = 3, PerRow = 5, Slots = Rows * PerRow;
}  // namespace

void HeroFrame_Preference::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] {
        Close();
        HeroFrame::Instance()->Show();
    });
    // Slots in the player's order: along each row, though the list orders its cells by columns.
    std::vector<D_Canvas*> slots;
    for (int i = 0; i < Slots; ++i)
        slots.push_back(
            get<D_Canvas>(formatText("HeroPreferenceCanvas.CanvsTop.SelectedListBox.RowCanvs_%d.HeroCanvs_%d",
                                     i % PerRow + 1, i / PerRow + 1)));
    m_picker.attach(
        this,
        {.list = "HeroPreferenceCanvas.CanvsBottom.HeroListBox", .names = {.talent = "CareerImgTalent"}},
        slots, {.limit = Slots, .oneOfAFamily = false, .inOrder = true});
    m_picker.onChanged([this] {
        setText("HeroPreferenceCanvas.HeroLabel",
                formatText(GetTextInfo(TextCount), int(m_picker.chosen().size()), Slots));
    });
}

void HeroFrame_Preference::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("HeroPreferenceCanvas.CanvsTop.CanvasRight.TipLabel", TextTip);
}

void HeroFrame_Preference::_initData() {
    FormBase::_initData();
    m_picker.open(UserLocalData::Instance()->heroes(LocalHeroPreference));
}

void HeroFrame_Preference::_doClose() {
    FormBase::_doClose();
    m_picker.save(LocalHeroPreference);
}
