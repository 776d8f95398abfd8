#include "Classes/UI/Guild/ConsortiaActivityFrame.h"

#include <array>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Platform/base/Guided.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextClubBattle = 34583,
    TextRewards = 34589,
    TextLocked = 40093,
    TextClubFlame = 44014,
    TextTerritory = 101010,
    TextChests = 115008
};

struct Look {
    const char* picture;
    uint32_t name;
};
const Look& lookOf(E_ConsortiaActivityType type) {
    static constexpr Look looks[] = {{},  // GuildActivityNone
                                     {"boss", Texts::ClubGrumble},
                                     {"flame", TextClubFlame},
                                     {"battle", TextClubBattle},
                                     {"territory", TextTerritory},
                                     {"unknow", Texts::NotOpenYet}};
    static_assert(std::size(looks) == GuildActivityLocked + 1);
    return looks[type];
}
std::string roomPicture(E_ConsortiaActivityType type) {
    return formatText("ui/res/Consortia/room_%s.png", lookOf(type).picture);
}

// The list has a row for each type but `GuildActivityNone`.
E_ConsortiaActivityType typeInRow(size_t row) { return E_ConsortiaActivityType(row + 1); }

// Colours of the activities' names.
constexpr engine::Color3 OpenColor{83, 215, 231}, LockedColor{107, 114, 127};
constexpr int MostButtons = 3;
constexpr float ChosenScale = 1.06f;

// The activities by type. The first entry, for `GuildActivityNone`, stays empty.
std::array<GuildActivity, GuildActivityLocked>& activities() {
    static std::array<GuildActivity, GuildActivityLocked> all;
    return all;
}

// Whether a reward of this activity waits for the player.
bool hasReward(E_ConsortiaActivityType type) {
    if (type == GuildActivityLocked) return false;  // `activities` has no entry for it
    const auto& state = activities()[type].state;
    return state && !state().rewards.empty();
}

std::string buttonName(int index) { return formatText("DetailCanvas.Button_%d", index + 1); }

}  // namespace

void ConsortiaActivityFrame::add(E_ConsortiaActivityType type, GuildActivity activity) {
    activities()[type] = std::move(activity);
}

E_ConsortiaActivityType ConsortiaActivityFrame::withReward() {
    for (int type = GuildActivityBoss; type < GuildActivityLocked; ++type)
        if (hasReward(E_ConsortiaActivityType(type))) return E_ConsortiaActivityType(type);
    return GuildActivityNone;
}

void ConsortiaActivityFrame::_initUI() {
    FormBase::_initUI();
    onClick("DetailCanvas.CanvasEnter", [this] { enter(); });
    // The welfare house stands on the guild's hill. This button opens its window in the town, too.
    onClick("ChestImg", [this] {
        Close(false);
        Screens::show("ConsortiaWelfareHouseFrame");
    });
    onClick("DetailCanvas.InfoImg", [this] {
        if (const auto& help = activities()[m_chosen].help) help(this);
    });
    for (int i = 0; i < MostButtons; ++i)
        onClick(buttonName(i), [this, i] {
            // Called as a copy, since a tap may replace `m_buttons`.
            if (size_t(i) < m_buttons.size()) std::function(m_buttons[size_t(i)].tapped)();
        });
    m_firstButton = get(buttonName(0));
    m_secondButton = get(buttonName(1));
}

void ConsortiaActivityFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::ClubLife));
    setText("DetailCanvas.CanvasEnter.Label", Texts::Enter);
    setText("DetailCanvas.RewardTitle", TextRewards);
    setText("ChestLabel", TextChests);
    auto* list = get<D_ListBox>("ListBoxActivity");
    list->RemoveAll();
    m_items.clear();
    for (int type = GuildActivityBoss; type <= GuildActivityLocked; ++type) {
        const auto activity = E_ConsortiaActivityType(type);
        auto* row = list->Append()->Find<D_Canvas>("CanvasItem");
        m_items.push_back(row);
        row->SetPicture("ImgBkg", roomPicture(activity));
        row->SetText("LabelName", lookOf(activity).name);
        row->Find<D_Label>("LabelName")->SetColor(activity == GuildActivityLocked ? LockedColor : OpenColor);
        onTap(row, this, [=, this] { choose(activity); });
    }
}

void ConsortiaActivityFrame::_initData() {
    FormBase::_initData();
    // The player has found this window by himself: he needs no guide that leads here.
    if (!isGuided()) StepManager::Instance()->FinishGuide(Guide::ConsortiaActivity);
    requestStates();
    m_chosen = GuildActivityNone;
    E_ConsortiaActivityType first = std::exchange(m_wanted, GuildActivityNone);
    if (!first) first = withReward();
    choose(first ? first : GuildActivityBoss);
}

void ConsortiaActivityFrame::ShowActivity(E_ConsortiaActivityType type) {
    m_wanted = type;
    openOrUpdate();
}

void ConsortiaActivityFrame::ShowFor(const ScreenTarget& target) {
    ShowActivity(
        E_ConsortiaActivityType(std::clamp<int>(target.tab, GuildActivityNone, GuildActivityTerritory)));
}

void ConsortiaActivityFrame::Refresh() {
    if (!IsShow()) return;
    showState();
    requestStates();
}

void ConsortiaActivityFrame::requestStates() {
    for (const GuildActivity& activity : activities())
        if (activity.ask) activity.ask();
}

// Chooses an activity. A tap on the chosen one opens its screen.
void ConsortiaActivityFrame::choose(E_ConsortiaActivityType type) {
    if (type == GuildActivityLocked) return say(TextLocked);
    if (type == m_chosen) return enter();
    m_chosen = type;
    for (size_t i = 0; i < m_items.size(); ++i) m_items[i]->setScale(typeInRow(i) == type ? ChosenScale : 1);
    setText("DetailCanvas.LabelTitle", lookOf(type).name);
    setPicture("DetailCanvas.Img", roomPicture(type));
    const GuildActivity& activity = activities()[type];
    if (activity.state && activity.ask && !activity.state().isKnown) activity.ask();
    showState();
}

void ConsortiaActivityFrame::showState() {
    for (size_t i = 0; i < m_items.size(); ++i) m_items[i]->Show("News", hasReward(typeInRow(i)));
    const GuildActivity& activity = activities()[m_chosen];
    const GuildActivity::State state =
        activity.state ? activity.state() : GuildActivity::State{.mayEnter = false};
    show("DetailCanvas.InfoImg", bool(activity.help));
    setText("DetailCanvas.LabelTip", state.isKnown ? GetTextInfo(state.tip) : "…");
    constexpr int units = 3;  // such as days, hours and minutes
    setText("DetailCanvas.LabelTime", state.seconds > 0 ? FormateTimeTrim(state.seconds, units) : "");
    show("DetailCanvas.RewardTitle", !state.rewards.empty());
    auto* rewards = get<D_Canvas>("DetailCanvas.RewardCanvas");
    showRewards(rewards, state.rewards, this);
    centerRewards(rewards);
    show("DetailCanvas.CanvasEnter", state.isKnown && state.mayEnter && activity.enter);
    show("DetailCanvas.Sleeper", state.isAsleep);
    m_buttons = state.buttons;
    showButtons();
}

// Centres the buttons, however few there are.
void ConsortiaActivityFrame::showButtons() {
    const float pitch = m_secondButton.x() - m_firstButton.x();
    const float firstX = m_firstButton.x() + pitch * float(MostButtons - int(m_buttons.size())) / 2;
    for (size_t i = 0; i < MostButtons; ++i) {
        const std::string button = buttonName(int(i));
        show(button, i < m_buttons.size());
        if (i >= m_buttons.size()) continue;
        setText(button + ".Label", m_buttons[i].text);
        get(button)->SetGray(m_buttons[i].grey);
        get(button)->setPositionX(firstX + pitch * float(i));
    }
}

void ConsortiaActivityFrame::Reflash(E_ConsortiaActivityType type) {
    if (IsShow() && type == m_chosen) showState();
}

void ConsortiaActivityFrame::Update() {
    if (IsShow()) showState();
}

void ConsortiaActivityFrame::enter() {
    const GuildActivity& activity = activities()[m_chosen];
    if (!activity.enter) return Screens::reportMissing(lookOf(m_chosen).picture);
    const GuildActivity::State state = activity.state();
    if (!state.isKnown || !state.mayEnter) return;
    activity.enter(this);
    // Most activities open a window, which has closed this one. The war for territory shows the loading screen.
    Interlude::whenCovered([this] { Close(false); });
}
