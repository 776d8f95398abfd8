#include "Classes/UI/HeroFate/HeroFateMapInfoFrame.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {
enum : uint32_t { TextTitle = 123085, TextTip = 123086, TextClosed = 125526 };
constexpr size_t Slots = 7;  // "Hero1" to "Hero7" in base/fate_row.xml
}  // namespace

void showFateMapRow(BaseFrame* frame, D_Canvas* row, uint8_t map, const std::vector<uint16_t>& families,
                    const std::string& title) {
    const bool open = heroFateTables().IsHeroFateMapOpen(map);
    auto* ground = row->Find("BkgCanvs");
    ground->setTag(map);
    ground->RemoveAllEvent();
    onTap(ground, frame, [open] {
        if (!open) say(TextClosed);
    });
    for (const char* side : {"BkgImg_L", "BkgImg_R"}) row->Find<D_Image>(side)->SetGray(!open);
    row->SetText("NameCanvs.NameLabel", title);
    for (size_t i = 0; i < Slots; ++i) {
        auto* slot = row->Find<D_Canvas>("Hero" + std::to_string(i + 1));
        slot->setVisible(i < families.size());
        if (i >= families.size()) continue;
        const uint16_t mark = families[i];
        const bool met = Player_HeroFate::Instance()->GetSingleHeroFateInfo(mark);
        showHeroKind(slot, Player_HeroFate::GetHeroInfoByHeroMark(mark), !met,
                     {.icon = "HeroImg", .background = "ImgBkg"});
        slot->Find<D_Image>("ImgBkg")->SetGray(!open);
    }
}

void HeroFateMapInfoFrame::_initData() {
    FormBase::_initData();
    const auto& fates = Player_HeroFate::Instance()->GetHeroFates();
    SetTitle(formatText(GetTextInfo(TextTitle), int(fates.size()), int(heroFateTables().fateHeroMax())));
    setText("CanvsMain.TipInfoCanvs.TipLabel", TextTip);
    const std::vector<uint8_t> maps = Player_HeroFate::maps();
    auto* list = get<D_ListBox>("CanvsMain.MapListBox");
    list->Build(int(maps.size()));
    for (int i = 0; i < list->Count(); ++i) {
        const uint8_t map = maps[size_t(i)];
        std::vector<uint16_t> families = Player_HeroFate::familiesOf(map);
        // Families that the player has met are listed first.
        const auto firstNotMet = std::stable_partition(families.begin(), families.end(),
                                                       [&](uint16_t mark) { return fates.contains(mark); });
        const std::string name = GetTextInfo(uint32_t(heroFateTables().GetHeroFateMapInfo(map)->NameId));
        showFateMapRow(this, list->Data(i)->Find<D_Canvas>("ItemCanvas"), map, families,
                       nameAndCount(name, firstNotMet - families.begin(), int64_t(families.size())));
    }
}
