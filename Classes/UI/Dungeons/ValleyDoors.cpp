#include "Classes/UI/Dungeons/ValleyDoors.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Dungeons/StarGifts.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

// Ids of valleys: one that isn't open to anybody yet, and one with a moon on its door.
constexpr uint16_t ClosedForNow = 26, WithMoon = 23;
constexpr Color3 OpenColor{83, 215, 231}, ClosedColor{107, 114, 127};  // of a valley's name
// The pictures of closed doors, one for each tab.
constexpr const char* closedDoors[] = {"icon/dunge/0.png", "icon/dunge/0_0.png", "icon/dunge/000.png"};
static_assert(std::size(closedDoors) == DungeonsHard + 1);

}  // namespace

void ValleyDoors::show(int tab) {
    m_tab = tab;
    std::vector<const T_DungenGroup*> valleys;
    dungeonTables().GetDungenNum();  // reads the table, since `dungeonGroups` doesn't
    for (const auto& [id, valley] : dungeonTables().dungeonGroups())
        if (valley->Group == tab) valleys.push_back(valley);
    m_glows.clear();
    m_list->Build(int(valleys.size()));
    for (int i = 0; i < m_list->Count(); ++i) {
        const T_DungenGroup& valley = *valleys[size_t(i)];
        const uint16_t id = valley.KindID;
        auto* door = m_list->Data(i)->Find<D_Canvas>("CanvasItem");
        door->setTag(id);
        door->SetText("LabelName", valley.GetName());
        door->SetText("NotOpen", Texts::MoreToCome);
        door->Show("BattleNumCanvas", tab == DungeonsNormal);
        door->Show("EliteNumCanvas", tab != DungeonsNormal);
        door->Show("WoodDoor", tab == DungeonsNormal);
        door->Show("StoneDoor", tab != DungeonsNormal);
        door->Show("StoneDoor.AddImgBkg1", tab == DungeonsHard);
        door->Show("StoneDoor.AddImgBkg2", false);
        door->RemoveAllEvent();
        onTap(door, this, [this, id] { m_open(id); });
        D_Control* gift = door->Find("RewardCanvas");
        gift->setTag(id);
        gift->RemoveAllEvent();
        onTap(gift, this, [this, id, gift] { m_take(id, gift); });
    }
    refresh();
}

void ValleyDoors::refresh() {
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* door = m_list->Data(i)->Find<D_Canvas>("CanvasItem");
        if (const T_DungenGroup* valley = dungeonTables().GetDungenGroup(uint16_t(door->getTag())))
            refreshDoor(door, *valley);
    }
}

void ValleyDoors::refreshDoor(D_Canvas* door, const T_DungenGroup& valley) {
    const uint16_t id = valley.KindID;
    const bool normal = m_tab == DungeonsNormal;
    const bool open = id != ClosedForNow && playerDungeons->IsUnLockDungens(id);
    const std::string kind = normal ? "WoodDoor" : "StoneDoor",
                      counter = normal ? "BattleNumCanvas" : "EliteNumCanvas";
    door->Show("NotOpen", id == ClosedForNow);
    door->SetTouchEnable(open);
    door->SetPicture(kind + ".ImgBkg", open ? valley.Icon : closedDoors[m_tab]);
    door->Show(counter, open);
    door->Show("StarCanvas", open);
    door->Find<D_Label>("LabelName")->SetColor(open ? OpenColor : ClosedColor);
    if (id == WithMoon) door->Show("StoneDoor.AddImgBkg2", open);
    const int due = open ? playerDungeons->dueReward(id) : Dungeons::NoReward;
    door->Show("RewardCanvas", due != Dungeons::NoReward);
    if (!open) return;
    const Dungeons::Stars stars = playerDungeons->GetGroupDungensStar(id);
    door->SetText(counter + ".LabelNum", formatText("%d/", playerDungeons->GetPassDungensNum(id)));
    door->SetText(counter + ".LabelMaxNum", std::to_string(valley.stages.size()));
    door->SetText("StarCanvas.LabelNum", formatText("%d/%d", stars.won, stars.most));
    if (due == Dungeons::NoReward) return m_glows[id].stop();
    door->SetPicture("RewardCanvas.ImgBox", StarGifts::picture(due, StarGifts::Closed));
    m_glows[id].play(StarGifts::Glow, door->Find("RewardCanvas"));
}

std::vector<D_Control*> ValleyDoors::giftsInView() const {
    std::vector<D_Control*> gifts;
    if (!m_list->Count()) return gifts;
    const float width = m_list->Data(0)->getContentSize().width;  // width of a door
    const int first = std::max(int(-m_list->GetViewOffset().x / width), 0);
    const int last = std::min(first + int(m_list->getContentSize().width / width), m_list->Count() - 1);
    for (int i = first; i <= last; ++i) gifts.push_back(m_list->Data(i)->Find("CanvasItem.RewardCanvas"));
    return gifts;
}
