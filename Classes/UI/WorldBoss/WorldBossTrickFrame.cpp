/*
 * Leads the player through a series of games, one step at a time, from `Entrance` to `Ended` and
 * on to the next entrance. Taps, delays, effects and the server's answers drive the steps, and
 * `turnTo` records each one. Handlers compare `m_state` first, so a tap or an answer that comes
 * too late changes nothing. The rules of each kind of game are in its `TrickGame`; this class
 * deals the values to it, sends the choice and passes the result back.
 */
#include "Classes/UI/WorldBoss/WorldBossTrickFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"
#include "Classes/UI/WorldBoss/WorldBossFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int EntranceShine = 100;
enum : uint32_t {
    TextScore = 110045,
    TextWhich = 110046,
    TextHowMuch = 110047,
    TextPickCard = 110048,
    TextTrue = 110049,
    TextWon = 110076,
    TextNothing = 110078,
    TextGoOn = 993209
};

// How each kind of game is announced and shown.
struct Look {
    WB_TrickKind kind;
    const char* canvas;
    uint32_t title;
    int effect;   // announces the game
    float lands;  // seconds until the screen shakes
    float calms;  // the part of the shaking that is left after each round
};
constexpr Look looks[] = {
    {LuckCard, "LuckCardCanvas", TextPickCard, 100, 1.6f, 0.5f},
    {PaidChance, "PaidChanceCanvas", TextHowMuch, 101, 1.05f, 0.7f},
    {HeroMemory, "HeroMemoryCanvas", TextWhich, 102, 1.6f, 0.5f},
    {TrickQuestion, "TrickQuestionCanvas", TextTrue, 103, 1.6f, 0.5f},
};
// Each kind needs its entry: `_initUI` creates the games from this table, and `game` throws if the
// current kind has none.
static_assert(std::size(looks) == WBTricks);

// Null for an unknown kind.
const Look* lookOf(uint32_t kind) {
    for (const Look& look : looks)
        if (look.kind == kind) return &look;
    return nullptr;
}

// Fades the pictures and texts of a control in; 0 shows them at once. Their backgrounds are visible all the
// time.
void appear(D_Control* control, float seconds) {
    if (auto* canvas = dynamic_cast<D_Canvas*>(control)) {
        for (D_Control* part : canvas->controls()) appear(part, seconds);
    } else if (auto* label = dynamic_cast<D_Label*>(control)) {
        // A fade that still runs is stopped first; otherwise it would go on changing the opacity
        // after a call with 0 seconds has set it to 255.
        label->StopFadeIn();
        label->setOpacity(seconds > 0 ? 0 : 255);
        if (seconds > 0) label->FadeIn(seconds);
    } else if (auto* image = dynamic_cast<D_Image*>(control)) {
        image->stopActions();
        image->setOpacity(seconds > 0 ? 0 : 255);
        if (seconds > 0) image->run(FadeIn::create(seconds));
    }
}

}  // namespace

void WorldBossTrickFrame::_initUI() {
    BaseFrame::_initUI();
    for (const Look& look : looks)
        m_games[look.kind] = TrickGame::create(look.kind, get<D_Canvas>(look.canvas),
                                               [this](TrickChoice choice) { return choose(choice); });
    onClick("NextCanvas", [this] { next(); });
    onClick("HomeCanvas", [this] { leave(); });
    onClick("EntranceCanvas.EnterCanvas", [this] {
        // The lock lets only the first tap send a request. The answer releases it, and so does
        // `enter`.
        if (m_lock.take()) RequestGetTrickEvent();
    });
}

void WorldBossTrickFrame::_setText() {
    BaseFrame::_setText();
    setText("ScoreCanvas.TitleLabel", TextScore);
    setText("GoOnLabel", TextGoOn);
    for (const char* game : {"PaidChanceCanvas", "HeroMemoryCanvas"})
        setText(std::string(game) + ".SubMitCanvas.Label", Texts::Ok);
}

void WorldBossTrickFrame::_initData() {
    BaseFrame::_initData();
    enter();
}

void WorldBossTrickFrame::Close(bool animated) {
    // The effect and the delayed step would otherwise call `play` or `startChoice` on a closed
    // screen. The shaking belongs to another window, so it has to be stopped there.
    m_effect.stop();
    if (layout()) layout()->GetRoot()->stopActions();
    WorldBossFrame::Instance()->stopShaking();
    BaseFrame::Close(animated);
}

TrickGame* WorldBossTrickFrame::game() const { return m_games.at(m_kind); }

// --- The course of a game

// While a game is announced or dealt, and after its end, a tap anywhere continues.
void WorldBossTrickFrame::turnTo(State state) {
    m_state = state;
    show("NextCanvas", state == Announced || state == Dealt || state == Ended);
    show("GoOnLabel", state == Ended);
}

void WorldBossTrickFrame::RespMsgChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run) {
    // Must be set before `Show`, which leads to `enter` through `_initData`; that raises the
    // number to 1 for the first game.
    m_number = 0;
    m_count = run.games;
    if (!WorldBossFrame::Instance()->IsShow()) WorldBossFrame::Instance()->Show();
    Show();
}

void WorldBossTrickFrame::enter() {
    turnTo(Entrance);
    ++m_number;  // the next game's number, until the server sends it
    for (const Look& look : looks) show(look.canvas, false);
    show("HomeCanvas");
    show("PlayCanvas", false);
    show("EntranceCanvas");
    setText("TitleCanvas.Label", formatText("%d/%d", m_number, m_count));
    m_lock.release();
    m_effect.play(EntranceShine, get("EntranceCanvas.EnterCanvas"));
    showScore();
}

void WorldBossTrickFrame::RespMsgGetTrickEvent(const MSG_RESP_WORLDBOSS_GETTRICKEVENT& event) {
    m_lock.release();
    if (!IsShow() || m_state != Entrance) return;
    // An error or an unknown kind ends the series. The steps that follow rely on this check, as
    // they use the result of `lookOf` without testing it.
    if (event.result || !lookOf(event.kind)) return ExitTrick();
    m_number = event.number;
    m_kind = WB_TrickKind(event.kind);
    std::copy(std::begin(event.values), std::end(event.values), m_values.begin());
    announce();
}

void WorldBossTrickFrame::announce() {
    const Look& look = *lookOf(m_kind);
    turnTo(Announced);
    show("EntranceCanvas", false);
    show("PlayCanvas");
    setText("TitleCanvas.Label", look.title);
    m_effect.play(look.effect, get("PlayCanvas"), [this](int) { play(); });
    // If the effect didn't start, its callback can't be relied on to continue, so the game is
    // dealt at once and nothing shakes.
    if (!m_effect.isPlaying()) return play();
    WorldBossFrame::Instance()->shake(look.lands, look.calms);
}

void WorldBossTrickFrame::play() {
    turnTo(Dealt);
    // A tap can lead here before the effect has ended. Stopping it keeps its callback from dealing
    // the same game again.
    m_effect.stop();
    show("PlayCanvas", false);
    show("EntranceCanvas", false);
    for (const Look& look : looks) show(look.canvas, look.kind == m_kind);
    show("HomeCanvas");
    setText("TitleCanvas.Label", lookOf(m_kind)->title);
    game()->deal(m_values);
    fadeIn(game()->dealSeconds());
    after(game()->dealSeconds(), &WorldBossTrickFrame::startChoice);
}

// Lets the game appear within `seconds`; 0: at once. Cards have their own animation.
void WorldBossTrickFrame::fadeIn(float seconds) {
    if (m_kind != LuckCard) appear(get(lookOf(m_kind)->canvas), seconds);
}

void WorldBossTrickFrame::after(float seconds, void (WorldBossTrickFrame::*step)()) {
    // The root holds one delayed step at a time; a new one replaces the one before.
    layout()->GetRoot()->stopActions();
    layout()->GetRoot()->run(Sequence::create(Delay::create(seconds), Call::create(bind(this, step))));
}

void WorldBossTrickFrame::startChoice() {
    // When a tap skips the dealing, the delayed call of this method is still pending and would
    // start the choice a second time.
    layout()->GetRoot()->stopActions();
    turnTo(Waits);
    // Completes pictures and texts that are only half faded in.
    fadeIn(0);
    game()->startChoice();
}

bool WorldBossTrickFrame::choose(TrickChoice choice) {
    if (m_state != Waits) return false;
    // Leaves `Waits` before the request is sent, so a second choice is refused with false.
    turnTo(Chosen);
    RequestDealTrickEvent(m_kind, choice);
    return true;
}

void WorldBossTrickFrame::RespMsgDealTrickEvent(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) {
    if (!IsShow() || m_state != Chosen) return;
    const bool failed = result.result || !lookOf(result.kind);
    if (!failed && result.kind != m_kind) {  // the result belongs to another kind of game: shows that one
        // The right game is dealt with the values at hand and made ready without a delay, so that
        // `end` below finds it in the same condition as after a normal start.
        m_kind = WB_TrickKind(result.kind);
        play();
        startChoice();
    }
    // Has to come before `next`, which does nothing in the step `Chosen`. After a failure `next`
    // goes on without showing a result.
    turnTo(Ended);
    if (failed) return next();
    game()->end(result);
    if (result.points > 0)
        say(formatText(GetTextInfo(TextWon), result.points));
    else
        say(TextNothing);
    showScore();
}

void WorldBossTrickFrame::showScore() {
    setText("ScoreCanvas.ScoreLabel",
            WorldBossMgr::FormatThousandsSeparator(WorldBossMgr::Instance()->self().lastScore));
}

// --- Skipping and leaving

void WorldBossTrickFrame::next() {
    switch (m_state) {
        case Entrance:
        case Waits:
        case Chosen: return;
        case Announced: return play();
        case Dealt: return startChoice();
        case Ended:
            // The first tap may only cut the end of the game short; the next one goes on. After
            // game 2 of 3 that is the entrance of game 3, after game 3 the window of the activity.
            if (game()->skipEnd()) return;
            if (m_number < m_count) return enter();
            return ExitTrick();
    }
}

void WorldBossTrickFrame::leave() {
    if (m_state == Announced || m_state == Dealt) return;
    // Only the end of the last game lets the player go without a question. He is asked after game
    // 2 of 3, and also in game 3 of 3 while its choice or result is still open.
    if (m_number < m_count || m_state != Ended) return AlertFrame::Instance()->Show(AlertLeaveTricks);
    ExitTrick();
}

void WorldBossTrickFrame::ExitTrick() {
    if (IsShow()) Close();
    WorldBossActivityTrickFrame::Instance()->Show();
}
