#include "Classes/UI/TeamRooms/StageLobby.h"

#include <algorithm>

#include "Classes/Data/Modes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextJoin = 34291,
    TextCreate = 34292,
    TextLeaveQueue = 34296,
    TextNeedsPower = 34314,
    TextAutomatic = 34938,
    TextFirstReward = 36542,
    TextRewards = 36543,
    TextTeamFirst = 992910
};
constexpr const char* AutomaticBox = "BottomCanvs.CanvasBattleAuto.CheckBtn";
constexpr int TurnsOff = 0, TurnsOn = 1;  // tags of `AutomaticBox`: what the next tap requests

constexpr std::pair<const char*, uint32_t> captions[] = {
    {"BottomCanvs.HeroTeamCanvs.Label", Texts::Lineup},
    {"BottomCanvs.JionCanvs.Label", TextJoin},
    {"BottomCanvs.CreateCanvs.Label", TextCreate},
    {"BottomCanvs.CancelJionCanvs.Label", TextLeaveQueue},
    {"BottomCanvs.TeamFirst", TextTeamFirst},
    {"BottomCanvs.CanvasBattleAuto.Label", TextAutomatic},
    {"BottomCanvs.CanvasReawrd.CanvasFirstReawrd.Label", TextFirstReward},
    {"BottomCanvs.CanvasReawrd.CanvasRandomReawrd.Label", TextRewards},
    {"DungeonGroupListCanvas.DungeonNameCanvas.PowerCanvas.LabelText", TextNeedsPower},
    {"DungeonGroupListCanvas.DungeonNameCanvas.NotOpen", Texts::MoreToCome}};

constexpr int BackgroundEffect = 66, WheelEffect = 67;
// The animation of the stage in front appears when it begins, and vanishes when another stage is chosen.
constexpr int Appears = 0, Vanishes = 1;  // status of this animation
constexpr float AppearSeconds = 0.4f, VanishSeconds = 0.25f;
constexpr int StepTag = 41;  // tag of the action for the wheel's next step

// How the wheel turns to bring the stage at each place to the front.
struct Turn {
    float degrees, seconds;
};
constexpr Turn turns[] = {{0, 0}, {-90, 0.5f}, {-180, 1.0f}, {90, 0.5f}};
constexpr float Flatness = 44;  // the wheel is seen from the front, and a little from above
// The parts of the wheel's effect at each place: the ground, and the enemies on it.
constexpr int grounds[] = {3, 1, 0, 2}, enemies[] = {7, 5, 4, 6};

UIEffectPlayer& effects() { return *UIEffectPlayer::GetInstance(); }
void replacePart(int effect, int part, int node) {
    constexpr int sameStatus = 0;  // the part has the status of the whole effect
    effects().ChangeTexture(effect, part, node, sameStatus);
}

bool isQueued() { return playerTeamRooms->queued; }

// How many seconds the bar of a try shows. The bars of the player's tries are full, and the next bar fills
// up.
float secondsIn(int bar, const LobbyTries& tries) {
    const auto all = float(tries.each);
    if (bar <= tries.left) return all;
    return bar == tries.left + 1 ? std::min(std::max(all - tries.next, 0.f), all) : 0;
}

}  // namespace

void StageLobby::attach(BaseFrame* frame, const std::string& canvas, Mode mode) {
    m_frame = frame;
    m_canvas = frame->get<D_Canvas>(canvas);
    m_mode = std::move(mode);
    const auto tap = [this](const std::string& path, std::function<void()> tapped, int sound = Tap) {
        onTap(m_canvas->Find(path), this, std::move(tapped), sound);
    };
    tap("HelpCanvas", [this] { EventHelpFrame::Instance()->Show(m_frame, m_mode.help); });
    tap("BtnLastDungeonGroup", [this] { changeGroup(-1); });
    tap("BtnNextDungeonGroup", [this] { changeGroup(1); });
    for (int place = 0; place < Places; ++place)
        tap(
            formatText("DungeonGroupListCanvas.Dungeon_%d", place), [=, this] { turnTo(place); }, Silent);
    tap("CountCanvs.ImgAdd", [this] { FunctionHelp::WantToDo(HelpUseItem, m_mode.ticket, nullptr); });
    tap("RoomCanvas", [this] {
        m_mode.leave();
        Screens::show("InvitationNotifysFrame");
    });
    tap("BottomCanvs.HeroTeamCanvs", [this] { m_mode.editTeam(); });
    tap("BottomCanvs.CreateCanvs", [this] { m_mode.create(); });
    tap("BottomCanvs.JionCanvs", [this] { m_mode.join(); });
    tap("BottomCanvs.CancelJionCanvs", [this] { m_mode.leaveQueue(); });
    tap(AutomaticBox, [this] { m_mode.setAutomatic(m_canvas->Find(AutomaticBox)->getTag() == TurnsOn); });
    m_canvas->SetTouchEnable(true);
    // Groups are turned like the pages of a book, which go the other way in Arabic.
    m_canvas->AppendEvent(EvtMovedLeft, bind(this, [this](D_Control*) { changeGroup(IsArial() ? -1 : 1); }));
    m_canvas->AppendEvent(EvtMovedRight, bind(this, [this](D_Control*) { changeGroup(IsArial() ? 1 : -1); }));
}

void StageLobby::setText() {
    for (auto [label, text] : captions) m_canvas->SetText(label, text);
    // In Arabic, "Needs power" and its number change places.
    const bool mirrored = IsArial();
    auto* needs = m_canvas->Find<D_Canvas>("DungeonGroupListCanvas.DungeonNameCanvas.PowerCanvas");
    auto *caption = needs->Find<D_Label>("LabelText"), *power = needs->Find<D_Label>("LabelPower");
    caption->setPositionX(mirrored ? float(needs->Width() - caption->Width()) : 0);
    caption->SetHorizontalAlignment(mirrored ? AlignLeft : AlignRight);
    power->setPositionX(mirrored ? 0 : float(needs->Width() - power->Width()));
    power->SetHorizontalAlignment(mirrored ? AlignRight : AlignLeft);
}

// --- Opening and closing

void StageLobby::open() {
    m_canvas->setVisible(true);
    m_background.play(BackgroundEffect, m_canvas->Find("ImgBkg"));
    showGroup(std::max(m_group, 1));
}

void StageLobby::reset() { m_group = m_front = 0; }

void StageLobby::close() {
    m_canvas->stopActions(StepTag);
    m_effects.stop();
    m_background.stop();
    m_animations = {};
    m_wheel = -1;
    m_rests = false;
}

void StageLobby::choose(uint16_t stage) {
    for (int group = 1; group <= m_mode.groups(); ++group) {
        const auto stages = m_mode.stages(group);
        for (size_t i = 0; i < stages.size(); ++i) {
            if (stages[i]->Id != stage) continue;
            m_group = group;
            m_front = int(i);
        }
    }
}

const TeamStage* StageLobby::frontStage() const {
    return size_t(m_front) < m_stages.size() ? m_stages[size_t(m_front)] : nullptr;
}
uint16_t StageLobby::stage() const { return frontStage() ? frontStage()->Id : uint16_t(0); }

bool StageLobby::mayEnter() const {
    const TeamStage* stage = frontStage();
    return stage && stage->Id <= m_mode.lastOpen && int64_t(ownBattlePower()) >= stage->BattlePower;
}

// --- The wheel

D_Canvas* StageLobby::button(int place) const {
    return m_canvas->Find<D_Canvas>(formatText("DungeonGroupListCanvas.Dungeon_%d", place));
}

// The tags tell which stage is at each place.
void StageLobby::tagButtons() {
    for (int place = 0; place < Places; ++place) button(place)->setTag(stageAt(place));
}

void StageLobby::after(float seconds, std::function<void()> step) {
    m_canvas->stopActions(StepTag);
    Action* next = Sequence::create(Delay::create(seconds),
                                    Call::create(bind(this, [step = std::move(step)] { step(); })));
    next->setTag(StepTag);
    m_canvas->run(next);
}

void StageLobby::changeGroup(int step) {
    const int group = m_group + step;
    if (isQueued() || group < 1 || group > m_mode.groups()) return;
    m_front = 0;
    showGroup(group);
}

void StageLobby::showGroup(int group) {
    m_group = group;
    m_stages = m_mode.stages(group);
    if (size_t(m_front) >= m_stages.size()) m_front = 0;
    m_effects.stop();
    m_animations = {};
    m_rests = false;
    tagButtons();
    m_wheel = m_effects.add(WheelEffect, m_canvas->Find("DungeonGroupListCanvas"));
    fillWheel();
    after(AppearSeconds, [this] { playFront(); });
    refresh();
}

void StageLobby::fillWheel() {
    for (int place = 0; place < Places; ++place) {
        const auto index = size_t(stageAt(place));
        if (index >= m_stages.size()) continue;
        replacePart(m_wheel, grounds[place], m_stages[index]->MapEffecId);
        replacePart(m_wheel, enemies[place], m_stages[index]->MonsterEffectId2);
    }
}

void StageLobby::playFront() {
    const TeamStage* stage = frontStage();
    if (!stage) return;
    int& animation = m_animations[size_t(m_front)];
    if (animation > 0 && effects().IsPlaying(animation))
        effects().ChageEffectStatus(animation, Appears);
    else
        animation = m_effects.add(stage->EffectId, m_canvas->Find("DungeonGroupListCanvas"));
    replacePart(animation, stage->ShadeIndex, stage->MonsterEffectId);
    replacePart(animation, stage->ShadeIndex2, stage->MonsterEffectId2);
    after(AppearSeconds, [this] { m_rests = true; });
}

void StageLobby::turnTo(int place) {
    if (place == 0 || !m_rests || isQueued()) return;
    m_rests = false;
    if (const int before = m_animations[size_t(m_front)]; before > 0)
        effects().ChageEffectStatus(before, Vanishes);
    m_front = stageAt(place);
    m_canvas->Show("BottomCanvs", false);
    after(VanishSeconds, [=, this] {
        tagButtons();
        m_canvas->Show("BottomCanvs");
        refresh();
        effects().RotateEffect(m_wheel, turns[place].degrees, turns[place].seconds, {}, Flatness);
        after(turns[place].seconds, [this] { playFront(); });
    });
}

// --- The stage in front

void StageLobby::refresh() {
    m_canvas->Show("BtnLastDungeonGroup", !isQueued() && m_group > 1);
    m_canvas->Show("BtnNextDungeonGroup", !isQueued() && m_group < m_mode.groups());
    showStage();
    showButtons();
    showRewards();
    showPersons(isQueued() ? m_persons : 0);
    updateTime();
}

void StageLobby::showStage() {
    const TeamStage* stage = frontStage();
    auto* sign = m_canvas->Find<D_Canvas>("DungeonGroupListCanvas.DungeonNameCanvas");
    sign->setVisible(stage);
    if (!stage) return;
    const bool isOpen = stage->Id <= m_mode.lastOpen;
    sign->SetText("LabelDungeonName", m_mode.name(*stage));
    sign->Show("NotOpen", !isOpen);
    sign->Show("PowerCanvas", isOpen && int64_t(ownBattlePower()) < stage->BattlePower);
    sign->SetText("PowerCanvas.LabelPower", std::to_string(stage->BattlePower));
}

void StageLobby::showButtons() {
    auto* bar = m_canvas->Find<D_Canvas>("BottomCanvs");
    const bool hasTeam = m_mode.hasTeam(), waits = hasTeam && isQueued();
    bar->Show("HeroTeamCanvs", !waits || m_mode.showsTeamButton);
    bar->Enable("HeroTeamCanvs", !waits);
    for (const char* button : {"CreateCanvs", "JionCanvs"}) {
        bar->Show(button, hasTeam && !waits);
        bar->Enable(button, mayEnter());
    }
    bar->Show("TeamFirst", !hasTeam);
    bar->Show("CancelJionCanvs", waits);
    bar->Show("CanvasBattleAuto", waits);
    bar->Show("CanvasReawrd", !waits);
    if (!waits) showAutomatic(false);
}

void StageLobby::awaitAnswer() {
    m_lock.release();  // if the lobby waits already, the wait begins anew
    m_lock.take();
    for (const char* button : {"HeroTeamCanvs", "CreateCanvs", "JionCanvs"})
        m_canvas->Enable(std::string("BottomCanvs.") + button, false);
}

void StageLobby::showRewards() {
    const TeamStage* stage = frontStage();
    if (!stage) return;
    auto* rewards = m_canvas->Find<D_Canvas>("BottomCanvs.CanvasReawrd");
    const bool showsFirst = m_mode.firstRewardWaits(stage->Id);
    rewards->Show("CanvasFirstReawrd", showsFirst);
    if (showsFirst)
        showReward(rewards->Find<D_Canvas>("CanvasFirstReawrd.CanvasItem"), firstRewardOf(*stage), m_frame);
    // The other rewards are beside the first reward, or in its place if there is no first reward. In Arabic,
    // they begin at the right.
    D_Control* others = rewards->Find("CanvasRandomReawrd");
    const D_Control* place = rewards->Find("CanvasFirstReawrd");
    const float left = place->getPositionX(), right = left + float(place->Width());
    if (IsArial())
        others->setPositionX((showsFirst ? left : right) - float(others->Width()));
    else
        others->setPositionX(showsFirst ? right : left);
    auto* list = rewards->Find<D_ListBox>("CanvasRandomReawrd.ListBoxFirst");
    list->Build(int(stage->rewards.size()));
    for (size_t i = 0; i < stage->rewards.size(); ++i)
        showReward(list->Data(int(i))->Find<D_Canvas>("CanvasItem"),
                   {RewardItem, stage->rewards[i].id, int(stage->rewards[i].count)}, m_frame);
}

// --- Tries

void StageLobby::updateTime() {
    showInvitations();
    const LobbyTries tries = m_mode.tries();
    const bool regainsTries = tries.left < tries.most;
    m_canvas->SetText("LabelDungeonCount", std::to_string(tries.left));
    m_canvas->Show("LabelTime", regainsTries);
    m_canvas->SetText("LabelTime", FormateTimeTrim(int64_t(tries.next)));
    m_canvas->Show("CountCanvs.ImgAdd", regainsTries && playerItemUse->CanUseItem(m_mode.ticket));
    for (int i = 1; i <= Bars; ++i) {
        auto* bar = m_canvas->Find<D_Progress>(formatText("CountCanvs.CountProgress%d", i));
        bar->setVisible(i <= tries.most);
        bar->SetMaximum(tries.each);
        bar->SetContentValue(int(secondsIn(i, tries)));
        m_canvas->Show(formatText("CountCanvs.LightSwordImg%d", i), i <= tries.left);
    }
}

// Shows the number of invitations, which the lobby covers in the town.
void StageLobby::showInvitations() {
    const size_t waiting = invitations->teamDungeon().size() + invitations->teamDefend().size();
    m_canvas->Show("RoomCanvas", waiting > 0);
    m_canvas->SetText("RoomCanvas.NumCanvas.NameLabel", std::to_string(waiting));
}

// --- The queue

void StageLobby::showQueue(int seats, int persons) {
    m_seats = seats;
    m_persons = persons;
    auto* row = m_canvas->Find<D_Canvas>("DungeonGroupListCanvas.DungeonNameCanvas.WaitingCanvas");
    row->setVisible(isQueued());
    for (int i = 0; i < int(TeamSize); ++i) {
        auto* person = row->Find<D_Image>(formatText("PersonCanvas.Person%d.PersonImg", i));
        person->setVisible(i < seats);
        person->SetImage(i < persons ? "ui/res/teamdungeon/person_s.png" : "ui/res/teamdungeon/person.png");
    }
}

void StageLobby::showAutomatic(bool on) {
    m_canvas->Find(AutomaticBox)->setTag(on ? TurnsOff : TurnsOn);
    m_canvas->Show(std::string(AutomaticBox) + ".ImgChk", on);
}
