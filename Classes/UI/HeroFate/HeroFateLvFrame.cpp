#include "Classes/UI/HeroFate/HeroFateLvFrame.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/HeroFate/HeroFate.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {
enum : uint32_t {
    TextTitle = 123007,
    TextMapFate = 123075,
    TextLevel = 31766,
    TextGives = 123076,
    TextHas = 123077
};
// Colours of the texts for levels that are reached, and for later ones.
constexpr Color3 Reached{163, 123, 54}, Ahead{133, 126, 108};
}  // namespace

void HeroFateLvFrame::Show(uint16_t mark, BaseFrame* caller) {
    if (!heroFateTables().GetHeroFateInfo(mark)) return;
    m_mark = mark;
    m_caller = caller;
    FormBase::Show();
}

void HeroFateLvFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] { closeToCaller(); });
}

void HeroFateLvFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.Title.FVLabel", TextMapFate);
    setText("CanvasMain.Title.LvLabel", TextLevel);
    setText("CanvasMain.Title.LabAttr", TextGives);
    setText("CanvasMain.Title.LabActive", TextHas);
}

void HeroFateLvFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    if (!heroFateTables().GetHeroFateInfo(m_mark)) m_mark = Player_HeroFate::Instance()->firstFamily();
    if (!m_mark) return;
    _updateHeroList();
    _updateLevelList();
}

void HeroFateLvFrame::_updateHeroList() {
    const auto* families = heroFateTables().GetHeroFateByMap(heroFateTables().GetHeroFateInfo(m_mark)->Map);
    auto* list = get<D_ListBox>("CanvasMain.HeroListBox");
    buildInPlace(list, int(families->size()));
    int i = 0;
    for (const auto& [mark, family] : *families) {
        auto* cell = list->Data(i++)->Find<D_Canvas>("ItemCanvas");
        cell->setTag(mark);
        cell->RemoveAllEvent();
        onTap(cell, this, [this, mark = mark] {
            m_mark = mark;
            _initData();
        });
        cell->Show("ChoiceImg", mark == m_mark);
        showFateFamily(cell, mark, "FateNumLabel");
    }
}

void HeroFateLvFrame::_updateLevelList() {
    const auto* levels = heroFateTables().GetHeroFateLvVec(m_mark);
    const int count = levels ? int(levels->size()) : 0;
    const int reached = Player_HeroFate::Instance()->GetHeroFateLv(m_mark);
    auto* list = get<D_ListBox>("CanvasMain.LevelListBox");
    list->Build(count);
    for (int i = 0; i < count; ++i) {
        const T_HeroFateLvInfo& row = (*levels)[size_t(i)];
        auto* item = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        item->Show("bkg", i % 2);
        item->SetText("LvLabel", std::to_string(row.Lv));
        // The points that a level requires are in the row before it. The first level requires none.
        item->SetText("FValueLabel", std::to_string(i ? (*levels)[size_t(i) - 1].Fate : 0));
        item->SetText("AttrLabel", nameAndGain(GetTextInfo(Player_HeroFate::GetAttTextID(row.Type)),
                                               amountText(row.Data)));
        item->Show("ImgGet", i < reached);
        for (const char* label : {"LvLabel", "FValueLabel", "AttrLabel"})
            item->Find<D_Label>(label)->SetColor(i < reached ? Reached : Ahead);
    }
    if (count) scrollTo(list, std::max(reached - 1, 0));
}
