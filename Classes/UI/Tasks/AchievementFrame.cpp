#include "Classes/UI/Tasks/AchievementFrame.h"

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

struct Entry {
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

bool hasReward(const std::vector<Entry>& entries) {
    return std::any_of(entries.begin(), entries.end(),
                       [](const Entry& entry) { return entry.state->isClaimable(); });
}

// Sorts tasks: those with a reward first, finished ones last.
void sort(std::vector<Entry>& entries) {
    const auto rank = [](const Entry& entry) {
        enum { WithReward, Open, Finished };
        const int group = entry.state->isClaimable() ? WithReward : entry.state->isDone() ? Finished : Open;
        return std::pair(group, group == Finished ? 0 : entry.task->KindID);
    };
    std::stable_sort(entries.begin(), entries.end(),
                     [&](const Entry& a, const Entry& b) { return rank(a) < rank(b); });
}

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
        entry->Find<D_Label>("Label")->SetTextId(uint32_t(title.TextID));
        onClick(entry, &AchievementFrame::_menuClick);
    }
}

void AchievementFrame::_initData() {
    FormBase::_initData();
    if (m_menu->Count() == 0) fillMenu();
    m_category = FirstCategory;
    for (const TaskTitle& title : taskTables().taskTitles()) {
        const bool pays = hasReward(tasksOf(title.BaseKind));
        if (pays) m_category = title.BaseKind;
        if (pays || taskTables().GetExtendTaskInfoList(title.BaseKind).empty()) break;
    }
    showCounts();
    choose(m_category, true);
}

void AchievementFrame::Refresh() {
    if (!IsShow()) return;
    showCounts();
    choose(m_category, false);
}

void AchievementFrame::showCounts() {
    size_t achieved = 0, all = 0;
    for (int i = 0; i < m_menu->Count(); ++i) {
        auto* entry = m_menu->Data(i)->Find<D_Canvas>("ItemCanvas");
        const std::vector<Entry> entries = tasksOf(entry->getTag());
        entry->Find("ImgNew")->setVisible(hasReward(entries));
        for (const auto& [task, state] : entries) {
            all += task->Levels.size();
            achieved += size_t(state->achieved());
        }
    }
    SetTitle(nameAndCount(GetTextInfo(Texts::Deeds), int64_t(achieved), int64_t(all)));
}

void AchievementFrame::choose(int category, bool rebuild) {
    m_category = category;
    for (int i = 0; i < m_menu->Count(); ++i) {
        auto* entry = m_menu->Data(i)->Find<D_Canvas>("ItemCanvas");
        entry->Find<D_Image>("Img")->SetImage(entry->getTag() == category ? "ui/res/button/btn_177_79_sel.png"
                                                                          : "ui/res/button/btn_177_79.png");
    }
    std::vector<Entry> entries = tasksOf(category);
    // Leaves out tasks without a further level in the tables.
    std::erase_if(entries, [](const Entry& entry) {
        return !taskTables().GetTaskLevelInfo(uint16_t(entry.task->KindID), uint8_t(entry.state->level + 1));
    });
    sort(entries);
    if (rebuild)
        m_tasks->Build(int(entries.size()));
    else
        buildInPlace(m_tasks, int(entries.size()));
    for (size_t i = 0; i < entries.size(); ++i)
        fillTask(m_tasks->Data(int(i))->Find<D_Canvas>("ItemCanvas"), *entries[i].task, *entries[i].state);
}

void AchievementFrame::fillTask(D_Canvas* row, const ExtendTaskInfo& task, const AchievementTask& state) {
    const TaskLevelInfo& level =
        *taskTables().GetTaskLevelInfo(uint16_t(task.KindID), uint8_t(state.level + 1));
    row->setTag(task.KindID);
    row->Find<D_Image>("LeftCanvs.IconImg")->SetImage(task.ImageIcon);
    row->Find<D_Label>("MidCanvs.LabelComment")->SetTextId(uint32_t(level.TextId));
    for (int star = 1; star <= Stars; ++star) {
        auto* image = row->Find<D_Image>("ImgStar_" + std::to_string(star));
        image->setVisible(!isWithoutStars(task.KindID));
        image->SetGray(state.achieved() < star);
    }

    const int target = level.BuildLevel >= 1 ? level.BuildLevel : level.Num;
    const int value = state.isClaimable() ? target : progressOf(level, state);
    auto* bar = row->Find<D_ProgressEx>("MidCanvs.CompletedProgressEx");
    bar->SetMaximum(std::max(target, 1));
    bar->SetContentValue(std::min(value, target));
    row->Find<D_Label>("MidCanvs.CompletedLabel")->SetText(formatText("%d/%d", value, target));

    row->Find("RightCanvs")->setVisible(state.achieved() < int(task.Levels.size()));
    auto* button = row->Find<D_Canvas>("RightCanvs.RewardCanvs");
    button->setTag(task.KindID);
    button->SetTouchEnable(state.isClaimable());
    onClick(button, &AchievementFrame::_rewardClick, RewardSound);
    button->SetTouchEnable(state.isClaimable());
    auto* background = button->Find<D_Image>("ImgBkg");
    background->SetImage("ui/res/button/btn_196_77.png");
    background->SetGray(!state.isClaimable());
    const bool pays =
        level.RewardNum > 0 && level.RewardType >= TaskPaysCredits && level.RewardType <= TaskPaysKeepsakes;
    for (const char* part : {"RewardImg", "Plus", "NumLabel"}) button->Show(part, pays);
    button->Find<D_Label>("LabelText")->SetText(pays ? "" : GetTextInfo(Texts::Take));
    if (!pays) return;
    button->Find<D_Image>("RewardImg")->SetImage(rewardPictures[level.RewardType - TaskPaysCredits]);
    button->Find<D_Label>("NumLabel")->SetText(std::to_string(level.RewardNum));
}

// --- Taps

void AchievementFrame::_menuClick(D_Control* entry) {
    m_taken.stop();
    choose(entry->getTag(), true);
}

void AchievementFrame::_rewardClick(D_Control* button) {
    const auto id = uint8_t(button->getTag());
    const AchievementTask* state = playerAchievements->GetAchievementTask(id);
    const TaskLevelInfo* level =
        state ? taskTables().GetTaskLevelInfo(id, uint8_t(state->level + 1)) : nullptr;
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
