#include "Classes/UI/Tasks/AchievementFrame.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int RewardSound = 11, RewardEffect = 21;
constexpr int FirstCategory = 1, Stars = 3;

// Pictures of the rewards from `TaskPaysCredits` to `TaskPaysKeepsakes`. For other rewards the button has a
// text.
constexpr const char* rewardPictures[] = {"ui/res/cash_cangray.png", "ui/res/redCrystal.png",
                                          "ui/res/blueCrystal.png", "ui/res/main/main_honor.png",
                                          "ui/res/hero_clip.png"};
static_assert(std::size(rewardPictures) == TaskPaysKeepsakes);

// Whether an achievement is shown without stars. Only other editions have these achievements.
bool isWithoutStars(int task) { return task == 29 || task == 30 || task == 55 || task == 56; }

struct Entry {  // a row of the list
    const ExtendTaskInfo* task;
    const AchievementTask* state;
};

// Returns the visible tasks of a category, up to the first one that the server hasn't sent yet.
std::vector<Entry> tasksOf(int category) {
    std::vector<Entry> entries;
    for (const ExtendTaskInfo* task : taskTables().GetExtendTaskInfoList(uint16_t(category))) {
        const AchievementTask* state = playerAchievements->GetAchievementTask(uint8_t(task->KindID));
        if (!state) break;
        if (task->Hide == 0) entries.push_back({task, state});
    }
    return entries;
}

// Null if the task has no further level in the tables.
const TaskLevelInfo* currentLevel(int task, const AchievementTask& state) {
    return taskTables().GetTaskLevelInfo(uint16_t(task), uint8_t(state.level + 1));
}

bool hasReward(const std::vector<Entry>& entries) {
    return std::any_of(entries.begin(), entries.end(),
                       [](const Entry& entry) { return entry.state->isClaimable(); });
}

// Sorts tasks: those with a reward first, finished ones last.
void sort(std::vector<Entry>& entries) {
    const auto rank = [](const Entry& entry) {
        enum { WithReward, Open, Finished };
        if (entry.state->isClaimable()) return std::pair(int(WithReward), entry.task->KindID);
        if (!entry.state->isDone()) return std::pair(int(Open), entry.task->KindID);
        return std::pair(int(Finished), 0);  // finished tasks keep the table's order
    };
    std::stable_sort(entries.begin(), entries.end(),
                     [&](const Entry& a, const Entry& b) { return rank(a) < rank(b); });
}

// The player's progress towards the goal that `TaskLevelInfo` describes.
int progressOf(const TaskLevelInfo& level, const AchievementTask& state) {
    if (level.BuildLevel < 1) return int(state.progress);
    const Building* building = GetMainPlayer()->GetBuildingByBaseIdMaxLvl(uint16_t(level.BuildID));
    return building ? building->GetLvl() : 0;
}

}  // namespace

void AchievementFrame::_initUI() {
    FormBase::_initUI();
    find(m_menu, "CanvasLeft.MenuListBox");
    find(m_tasks, "TaskInfoListBox");
}

void AchievementFrame::_setText() {
    FormBase::_setText();
    fillMenu();
}

void AchievementFrame::fillMenu() {
    m_menu->RemoveAll();
    for (const TaskTitle& title : taskTables().taskTitles()) {
        auto* entry = m_menu->Append()->Find<D_Canvas>("ItemCanvas");
        entry->setTag(title.BaseKind);
        entry->SetText("Label", uint32_t(title.TextID));
        onClick(entry, &AchievementFrame::_menuClick);
    }
}

// Opens the first category with a reward to take. The search ends at a category without tasks.
void AchievementFrame::_initData() {
    FormBase::_initData();
    if (m_menu->Count() == 0) fillMenu();
    m_category = FirstCategory;
    for (const TaskTitle& title : taskTables().taskTitles()) {
        if (taskTables().GetExtendTaskInfoList(title.BaseKind).empty()) break;
        if (!hasReward(tasksOf(title.BaseKind))) continue;
        m_category = title.BaseKind;
        break;
    }
    showCounts();
    choose(m_category, ToTop);
}

void AchievementFrame::Refresh() {
    if (!IsShow()) return;
    showCounts();
    choose(m_category, InPlace);
}

void AchievementFrame::showCounts() {
    size_t achieved = 0, all = 0;
    for (int i = 0; i < m_menu->Count(); ++i) {
        auto* entry = m_menu->Data(i)->Find<D_Canvas>("ItemCanvas");
        const std::vector<Entry> entries = tasksOf(entry->getTag());
        entry->Show("ImgNew", hasReward(entries));
        for (const auto& [task, state] : entries) {
            all += task->Levels.size();
            achieved += size_t(state->achieved());
        }
    }
    SetTitle(nameAndCount(GetTextInfo(Texts::Deeds), int64_t(achieved), int64_t(all)));
}

void AchievementFrame::choose(int category, Scrolling scrolling) {
    m_category = category;
    for (int i = 0; i < m_menu->Count(); ++i) {
        auto* entry = m_menu->Data(i)->Find<D_Canvas>("ItemCanvas");
        const bool isChosen = entry->getTag() == category;
        entry->SetPicture("Img",
                          isChosen ? "ui/res/button/btn_177_79_sel.png" : "ui/res/button/btn_177_79.png");
    }
    std::vector<Entry> entries = tasksOf(category);
    std::erase_if(entries,
                  [](const Entry& entry) { return !currentLevel(entry.task->KindID, *entry.state); });
    sort(entries);
    if (scrolling == ToTop)
        m_tasks->Build(int(entries.size()));
    else
        buildInPlace(m_tasks, int(entries.size()));
    for (size_t i = 0; i < entries.size(); ++i)
        fillTask(m_tasks->Data(int(i))->Find<D_Canvas>("ItemCanvas"), *entries[i].task, *entries[i].state);
}

void AchievementFrame::fillTask(D_Canvas* row, const ExtendTaskInfo& task, const AchievementTask& state) {
    const TaskLevelInfo& level = *currentLevel(task.KindID, state);
    row->setTag(task.KindID);
    row->SetPicture("LeftCanvs.IconImg", task.ImageIcon);
    row->SetText("MidCanvs.LabelComment", uint32_t(level.TextId));
    for (int star = 1; star <= Stars; ++star) {
        auto* image = row->Find<D_Image>("ImgStar_" + std::to_string(star));
        image->setVisible(!isWithoutStars(task.KindID));
        image->SetGray(state.achieved() < star);
    }

    const int target = level.target();
    const int value = state.isClaimable() ? target : progressOf(level, state);
    auto* bar = row->Find<D_ProgressEx>("MidCanvs.CompletedProgressEx");
    bar->SetMaximum(std::max(target, 1));
    bar->SetContentValue(std::min(value, target));
    row->SetText("MidCanvs.CompletedLabel", formatText("%d/%d", value, target));

    row->Show("RightCanvs", state.achieved() < int(task.Levels.size()));
    auto* button = row->Find<D_Canvas>("RightCanvs.RewardCanvs");
    button->setTag(task.KindID);
    onClick(button, &AchievementFrame::_rewardClick, RewardSound);
    button->SetTouchEnable(state.isClaimable());  // after `onClick`, which enables it
    auto* background = button->Find<D_Image>("ImgBkg");
    background->SetImage("ui/res/button/btn_196_77.png");
    background->SetGray(!state.isClaimable());
    const bool pays =
        level.RewardNum > 0 && level.RewardType >= TaskPaysCredits && level.RewardType <= TaskPaysKeepsakes;
    for (const char* part : {"RewardImg", "Plus", "NumLabel"}) button->Show(part, pays);
    button->SetText("LabelText", pays ? "" : GetTextInfo(Texts::Take));
    if (!pays) return;
    button->SetPicture("RewardImg", rewardPictures[level.RewardType - TaskPaysCredits]);
    button->SetText("NumLabel", std::to_string(level.RewardNum));
}

// --- Taps

void AchievementFrame::_menuClick(D_Control* entry) {
    m_taken.stop();
    choose(entry->getTag(), ToTop);
}

void AchievementFrame::_rewardClick(D_Control* button) {
    const auto id = uint8_t(button->getTag());
    const AchievementTask* state = playerAchievements->GetAchievementTask(id);
    const TaskLevelInfo* level = state ? currentLevel(id, *state) : nullptr;
    if (!level) return;
    if (level->RewardType == TaskPaysThanks && level->Exploit > 0 && GetPlayerRes(Resource::Thanks).isFull())
        return say(Texts::NoStoreRoom);
    if (level->ItemID > 0 &&
        CItemMgr::Instance()->CheckItemIsFull(uint16_t(level->ItemID), level->ItemNum, this))
        return;
    m_taken.play(RewardEffect, button->getParent());
    playerAchievements->GainAchievementAward(id);
}

void AchievementFrame::Close(bool animated) {
    m_category = FirstCategory;
    m_taken.stop();
    FormBase::Close(animated);
}

void AchievementFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    City::refreshBar();
}

void InstallTaskScreens() {
    Screens::add("AchievementFrame", [] { return AchievementFrame::Instance(); });
    Achievements::onChange([] { AchievementFrame::Instance()->Refresh(); });
}
