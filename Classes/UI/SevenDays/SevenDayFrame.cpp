#include "Classes/UI/SevenDays/SevenDayFrame.h"

#include <algorithm>
#include <map>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SevenDays/SevenDays.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextTitle = 34832 };
constexpr int RewardGlow = 140, ChoiceGlow = 141;
constexpr float ChosenSize = 1.2f, GrowSeconds = 0.3f;

// How some goals are shown differently.
struct GoalLook {
    int32_t power = 0;          // the battle power that the goal needs
    bool showsProgress = true;  // whether the progress is shown, as "(2/5)"
    bool hasButton = true;      // whether there is a button that leads to the goal
};
constexpr std::pair<uint16_t, GoalLook> goalLooks[] = {
    {GoalNights, {.power = 1500, .showsProgress = false}},
    {GoalTeamDungeons, {.power = 2500}},
    {GoalClub, {.showsProgress = false}},
    {GoalHeroBattles, {.power = 3000, .showsProgress = false}},
    {GoalLeagueBattles, {.power = 5000}},
    {GoalBossVisits, {.power = 4000}},
    // The shipped tables lack the following goals; what the last three ask for isn't known.
    {GoalHeroes, {.hasButton = false}},
    {GoalBestHero, {.hasButton = false}},
    {11, {.hasButton = false}},
    {16, {.hasButton = false}},
    {20, {.hasButton = false}},
};
GoalLook lookOf(uint16_t goal) {
    for (const auto& [known, look] : goalLooks)
        if (known == goal) return look;
    return {};
}

// Returns the battle power that the goal needs; 0 if the player has enough.
int32_t missingPower(uint16_t goal) {
    const int32_t power = lookOf(goal).power;
    return int64_t(GetMainPlayer()->GetBattlePower()) < power ? power : 0;
}

const AchievementTask* stateOf(const SevenDayVecInfo& task) {
    return playerSevenDays->GetSevenDayTask(task.KindID);
}

const std::vector<SevenDayVecInfo>& tasksOf(int day) {
    static const std::vector<SevenDayVecInfo> none;
    const auto& days = eventTables().sevenDays();
    const auto found = days.find(uint16_t(day));
    return found == days.end() ? none : found->second;
}

// Sorts the goals of a day: first those with a reward, then those that can be reached now, then those that
// need more power, each by their ids, and finished ones last, as in the table.
std::vector<const SevenDayVecInfo*> SortDayItemComplete(int day) {
    enum Group { WithReward, Possible, NeedsPower, Finished };
    const auto groupOf = [](const SevenDayVecInfo& task) {
        const AchievementTask* state = stateOf(task);
        if (state && state->finished) return state->taken ? Finished : WithReward;
        return missingPower(task.KindID) ? NeedsPower : Possible;
    };
    const auto rank = [&](const SevenDayVecInfo* task) {
        const Group group = groupOf(*task);
        return std::pair(group, group == Finished ? 0 : task->KindID);
    };
    std::vector<const SevenDayVecInfo*> tasks;
    for (const SevenDayVecInfo& task : tasksOf(day)) tasks.push_back(&task);
    std::stable_sort(tasks.begin(), tasks.end(), [&](auto* a, auto* b) { return rank(a) < rank(b); });
    return tasks;
}

// Returns all items that a day gives, summed up.
std::vector<Goods> previewOf(int day) {
    std::map<uint16_t, int> sums;
    for (const SevenDayVecInfo& task : tasksOf(day))
        for (const SevenDayInfo& level : task.tasks)
            for (const ItemInfo& item : level.items) sums[item.id] += item.count;
    std::vector<Goods> preview;
    for (auto [item, count] : sums) preview.push_back({RewardItem, item, count});
    return preview;
}

std::vector<Goods> rewardsOf(const SevenDayInfo& level) {
    std::vector<Goods> rewards;
    for (const ItemInfo& item : level.items) rewards.push_back({RewardItem, item.id, item.count});
    return rewards;
}

// Returns the player's last hero who can fight: some shortcuts open the page of a hero.
uint32_t lastFighter() {
    uint32_t last = 0;
    for (const auto& [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo() && hero->GetHeroInfo()->Skill1 > 0) last = id;
    return last;
}

// The pictures of a day that hasn't begun are grey.
void setGrey(D_Canvas* tab, bool grey) {
    for (const char* picture : {"LightCanvas.Bkg", "LightCanvas.Bkg3"})
        tab->Find<D_Image>(picture)->SetGray(grey);
}

}  // namespace

void SevenDayFrame::_initUI() {
    FormBase::_initUI();
    find(m_tasks, "CanvasMain.CanvasContent.BoxListBox");
    onClick("HelpCanvs", [this] { EventHelpFrame::Instance()->Show(this, EventHelpSevenDays); });
    for (int day = 1; day <= SevenDays::ShownDays; ++day) {
        tabOf(day)->setTag(day);
        onClick(tabOf(day), &SevenDayFrame::_itemClick);
    }
}

void SevenDayFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("HelpCanvs.txt", Texts::Help);
}

D_Canvas* SevenDayFrame::tabOf(int day) const {
    return get<D_Canvas>("CanvasMain.TitleCanvas.ItemCanvas" + std::to_string(day));
}

void SevenDayFrame::_initData() {
    FormBase::_initData();
    showDays();
    choose(firstChoice(), AtOnce);
}

bool SevenDayFrame::hasReward(int day) {
    return day <= playerSevenDays->day() &&
           std::ranges::any_of(tasksOf(day), [](const SevenDayVecInfo& task) {
               const AchievementTask* state = stateOf(task);
               return state && state->isClaimable();
           });
}

// Returns the first day with a reward, else today.
int SevenDayFrame::firstChoice() const {
    const int today = playerSevenDays->day();
    for (int day = 1; day <= today; ++day)
        if (hasReward(day)) return day;
    return today;
}

// --- The days

void SevenDayFrame::showDays() {
    m_rewardGlows.stop();
    for (int day = 1; day <= SevenDays::ShownDays; ++day) showDay(day);
    Update(0);
}

void SevenDayFrame::showDay(int day) {
    const std::vector<SevenDayVecInfo>& tasks = tasksOf(day);
    const bool hasBegun = day <= playerSevenDays->day();
    const bool isDone = hasBegun && std::ranges::all_of(tasks, [](const SevenDayVecInfo& task) {
                            const AchievementTask* state = stateOf(task);
                            return state && state->isDone();
                        });
    D_Canvas* tab = tabOf(day);
    tab->setVisible(!tasks.empty());
    tab->SetText("DayLabel", std::to_string(day));
    tab->SetText("ValueLabel", "");
    if (hasReward(day)) m_rewardGlows.add(RewardGlow, tab);
    tab->Show("LightCanvas.Bkg3", !hasReward(day) && !isDone);  // a chest
    tab->Show("LightCanvas.Bkg4", !hasReward(day) && isDone);   // a tick
    setGrey(tab, !hasBegun);
    // The road from the day before.
    if (day > 1) show("CanvasMain.TitleCanvas.RoadCanvas.LightCanvas" + std::to_string(day), hasBegun);
}

// Shows the time until the next day on that day's tab. When the time is over, the tab isn't grey any more.
void SevenDayFrame::Update(float) {
    const int next = playerSevenDays->day() + 1;
    if (!IsShow() || next > SevenDays::ShownDays) return;
    constexpr int64_t hour = 3'600;
    const float left = playerSevenDays->untilNextDay();
    D_Canvas* tab = tabOf(next);
    tab->SetText("ValueLabel",
                 FormateTime(int64_t(left), left > hour ? FormateMinutes : FormateSeconds, true));
    if (left < 1) setGrey(tab, false);
}

void SevenDayFrame::choose(int day, Growth growth) {
    D_Canvas* before = tabOf(m_chosen);
    before->stopActions();
    before->setScale(1);
    m_chosen = day;
    D_Canvas* tab = tabOf(day);
    m_choiceGlow.play(ChoiceGlow, tab);
    if (growth == Slowly)
        tab->run(ScaleTo::create(GrowSeconds, ChosenSize));
    else
        tab->setScale(ChosenSize);
    showTasks();
    m_tasks->AdjustViewAtIndex(0);
}

void SevenDayFrame::Refresh() {
    if (!IsShow()) return;
    m_flights.startGranted(this);
    showDays();
    showTasks();
}

void SevenDayFrame::RefreshDay() {
    if (!IsShow()) return;
    showDays();
    choose(firstChoice(), AtOnce);
}

// Once the chosen day has no more rewards, opens the next day that has one. Doesn't go back to earlier days.
void SevenDayFrame::rewardTaken() {
    if (!IsShow() || hasReward(m_chosen)) return;
    for (int day = m_chosen + 1; day <= playerSevenDays->day(); ++day)
        if (hasReward(day)) return choose(day, Slowly);
}

// --- The goals of the chosen day

void SevenDayFrame::showTasks() {
    std::vector<const SevenDayVecInfo*> tasks = SortDayItemComplete(m_chosen);
    // The list ends before the first goal that the server hasn't sent, or that has no level left.
    const auto end = std::find_if(tasks.begin(), tasks.end(), [](const SevenDayVecInfo* task) {
        const AchievementTask* state = stateOf(*task);
        return !state || state->level >= task->tasks.size();
    });
    tasks.erase(end, tasks.end());
    buildInPlace(m_tasks, int(tasks.size()));
    for (size_t i = 0; i < tasks.size(); ++i)
        fillTask(m_tasks->Data(int(i))->Find<D_Canvas>("ItemCanvs"), *tasks[i], *stateOf(*tasks[i]));
}

void SevenDayFrame::fillTask(D_Canvas* row, const SevenDayVecInfo& task, const AchievementTask& state) {
    constexpr Color3 white{255, 255, 255}, orange{238, 85, 24};
    constexpr float gap = 10;
    const SevenDayInfo& level = task.tasks[state.level];
    const GoalLook look = lookOf(task.KindID);
    auto* name = row->Find<D_Label>("Name");
    name->SetTextId(uint32_t(level.TextId));
    auto* count = row->Find<D_Label>("CountLabel");
    const auto progress = std::min<uint32_t>(state.progress, level.Num);
    count->SetText(look.showsProgress ? formatText("(%d/%d)", progress, level.Num) : "");
    count->SetColor(progress == level.Num ? white : orange);
    placeBehind(name, count, gap);

    showRewards(row->Find<D_Canvas>("Rewards"), rewardsOf(level), this);

    const int32_t power = state.finished ? 0 : missingPower(task.KindID);
    const auto button = [&](const char* path, uint32_t text, bool shown, auto tapped) {
        auto* canvas = row->Find<D_Canvas>(path);
        canvas->setVisible(shown);
        canvas->setTag(task.KindID);
        canvas->SetText("Label", text);
        onClick(canvas, tapped);
    };
    button("BtnReward", Texts::Take, state.isClaimable(), &SevenDayFrame::_goReward);
    button("BtnGo", Texts::LetsGo, !state.finished && !power && look.hasButton, &SevenDayFrame::_goClick);
    row->SetText("TipLabel", power ? formatText(GetTextInfo(Texts::NeedsPower), power) : "");
    row->Show("CompleteIcon", size_t(state.level + 1) == task.tasks.size() && state.isDone());
}

// --- Taps

void SevenDayFrame::_itemClick(D_Control* tab) {
    const int day = tab->getTag();
    if (day > playerSevenDays->day())
        return ItemInfoPopFrame::Instance()->Show(previewOf(day), ItemInfoOfDay);
    if (day != m_chosen) return choose(day, Slowly);
    tab->setScale(ChosenSize);  // the tap has set its size back to normal
}

void SevenDayFrame::_goReward(D_Control* button) {
    const auto id = uint16_t(button->getTag());
    const SevenDayVecInfo* task = eventTables().GetSevenDayInfo(id);
    const AchievementTask* state = playerSevenDays->GetSevenDayTask(id);
    if (!task || !state || state->level >= task->tasks.size()) return;
    const SevenDayInfo& level = task->tasks[state->level];
    if (CItemMgr::Instance()->CheckBunchItemsIsFull(level.items, this)) return;
    m_flights.prepare(
        flightsFrom(static_cast<D_Canvas*>(button->getParent())->Find<D_Canvas>("Rewards"), rewardsOf(level)),
        [id, before = state->achieved()] {
            const AchievementTask* now = playerSevenDays->GetSevenDayTask(id);
            return now && now->achieved() > before;
        });
    RequestGainTargetTaskAward(id);
}

void SevenDayFrame::_goClick(D_Control* button) {
    Shortcuts::go(From::SevenDays, button->getTag(), {.hero = lastFighter()}, this);
    if (Screens::isShown("CreateRoleFrame")) Close();  // the player has to choose a name first
}

void SevenDayFrame::Close(bool animated) {
    m_choiceGlow.stop();
    m_flights.stop();
    FormBase::Close(animated);
}
