#include "Classes/UI/Territory/TerritoryBattleWatchFrame.h"

#include <algorithm>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextDefenders = 101012,
    TextNobody = 101013,
    TextSmallFort = 101014,  // the texts of larger forts follow it
    TextEnough = 101020,
    TextWaiting = 101021
};

ConsortiaTerritoryMgr& war() { return *ConsortiaTerritoryMgr::Instance(); }

float longest() {
    constexpr float otherwise = 120;
    const TerritoryConfig* config = territoryTables().GetTerritoryConfig();
    return (config ? float(config->MaxBattleTime) : otherwise) + 0.5f;
}

}  // namespace

TerritoryBattleWatchFrame::TerritoryBattleWatchFrame()
    : BaseFrame("TerritoryBattleWatch.xml"),
      m_course(
          {{.id = WaitsForHeroes, .timed = false},
           {.id = Prepares, .seconds = 3.5f, .then = [this] { ChangeStatus(Fights); }},
           {.id = Fights, .seconds = longest(), .then = [this] { strike(); }},
           {.id = RoundEnd, .seconds = 1.5f, .timed = false, .then = [] { war().WatchTerritoryBattle(); }},
           {.id = WaitsForNext,
            .seconds = 4.5f,
            .timed = false,
            .then =
                [] {
                    say(Texts::NotNow);
                    war().LogWaitNextBattleTimeOver();
                    war().ReturnHomeFromTyBattle();
                }},
           {.id = BattleEnd, .timed = false}},
          WholeSeconds) {}

void TerritoryBattleWatchFrame::_initUI() {
    BaseFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    for (const char* button : {"BtnOutWatch", "CanvasWinFlag.BtnExit"}) onClick(button, [this] { leave(); });
}

void TerritoryBattleWatchFrame::_setText() {
    BaseFrame::_setText();
    setText("BtnOutWatch.Label", TextEnough);
    setText("CanvasWinFlag.BtnExit.Label", Texts::Leave);
    for (const char* side : {"AttUserCanvs", "DefUserCanvs"})
        setText(std::string(side) + ".LeftTitleLab", TextWaiting);
}

void TerritoryBattleWatchFrame::_initData() {
    BaseFrame::_initData();
    show("CanvasWinFlag", false);
    m_shine.stop();
    enable("BtnOutWatch");
    m_untilFinish = 0;
    if (auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory))
        ground->showBothSides();
    m_course.reset();
    ChangeStatus(WaitsForHeroes);
}

void TerritoryBattleWatchFrame::Close(bool animated) {
    if (IsShow()) {
        get("CanvasTime")->stopActions();
        m_shine.stop();
    }
    BaseFrame::Close(animated);
}

void TerritoryBattleWatchFrame::StartTerritoryWatch() {
    if (IsShow()) _initData();
}

// --- The battle

void TerritoryBattleWatchFrame::ChangeStatus(int status) {
    if (status == m_course.phase()) return;
    m_course.enter(status);
    if (!IsShow()) return;
    m_guardian.setVisible(status == Fights);
    if (status == WaitsForHeroes) {
        showSides();
        m_side = 0;
        _sendHero();
    }
    if (status == Fights) fight();
    if (status == BattleEnd) _showBattleEnd();
}

void TerritoryBattleWatchFrame::_sendHero() {
    constexpr float between = 0.12f;
    if (m_course.phase() != WaitsForHeroes) return;
    BattleWatchPlayer* watched = GetBattleWatchPlayer();
    if (!watched->GetWaitingEnterHeroCount(m_side)) return ChangeStatus(Prepares);
    watched->DoTerritoryHeroEnter(E_Game_Camp_State(m_side++));
    get("CanvasTime")
        ->run(Sequence::create(Delay::create(between),
                               Call::create(bind(this, &TerritoryBattleWatchFrame::_sendHero))));
}

void TerritoryBattleWatchFrame::fight() {
    m_untilFinish = 0;
    SceneBattleInterface::Instance()->SetDefenderBattlePower(0, 0);
    SceneBattleInterface::Instance()->Start(StateTerritoryWatch);
    m_guardian.show(GetBattleWatchPlayer()->heroes(CampAttacker), StateTerritoryWatch);
}

void TerritoryBattleWatchFrame::showSides() {
    const TerritoryBattleVideoEx* video = war().GetTyCurBattleVideo();
    if (!video) return;
    struct Side {
        const char* canvas;
        std::string player;
        uint32_t guildId;
        std::string withoutGuild;  // shown in place of the guild's name
        int32_t power;
        int lineupsLeft;  // with the one that fights now
    };
    const auto fill = [this](const Side& side) {
        auto* canvas = get<D_Canvas>(side.canvas);
        const TerritoryConsortia* guild = war().GetTyConsortiaByID(side.guildId);
        canvas->SetText("PowerLabel", std::to_string(side.power));
        canvas->SetText("NameLabel", side.player);
        canvas->SetText("ConsortiaLabel", guild ? text(guild->name) : side.withoutGuild);
        canvas->SetPicture("FlagImg", war().GetTyConsoritiaFlagRes(side.guildId));
        canvas->SetText("LeftNumLab", std::to_string(std::max(side.lineupsLeft - 1, 0)));
    };
    const BattleWatchPlayer& watched = *GetBattleWatchPlayer();
    fill({.canvas = "AttUserCanvs",
          .player = text(video->attackerName),
          .guildId = war().watchedAttacker(),
          .withoutGuild = "",
          .power = watched.power(CampAttacker),
          .lineupsLeft = video->attackersLeft});
    const T_Ty_FortData* fort = war().map().fort(war().watchedFort());
    constexpr int smallest = 2, largest = 4;  // of `T_Ty_FortData::show`, without camps
    const int size = fort ? std::clamp(fort->show, smallest, largest) - smallest : 0;
    fill({.canvas = "DefUserCanvs",
          .player = !war().watchedDefender() ? GetTextInfo(TextNobody)
                    : video->lineup          ? GetTextInfo(TextDefenders)
                                             : text(video->defenderName),
          .guildId = war().watchedDefender(),
          .withoutGuild = GetTextInfo(TextSmallFort + uint32_t(size)),
          .power = watched.power(CampDefender),
          .lineupsLeft = video->defendersLeft});
}

void TerritoryBattleWatchFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_untilFinish > 0 && (m_untilFinish -= seconds) <= 0) return finishBattle();
    if (m_untilFinish <= 0) m_course.update(seconds);
}

void TerritoryBattleWatchFrame::FinishAttack() {
    if (IsShow() && m_course.phase() == Fights && m_untilFinish <= 0) finishBattle();
}

// When the time is over, the battle ends, and lightning strikes all remaining heroes.
void TerritoryBattleWatchFrame::strike() {
    constexpr float thunder = 2;
    SceneBattleProcessor::Instance()->EndBattle();
    std::vector<const Hero*> all = GetBattleWatchPlayer()->heroes(CampAttacker);
    const auto others = GetBattleWatchPlayer()->heroes(CampDefender);
    all.insert(all.end(), others.begin(), others.end());
    m_untilFinish = thunder;
    if (!BattleNodes::strikeByLightning(all)) finishBattle();
}

void TerritoryBattleWatchFrame::finishBattle() {
    m_untilFinish = 0;
    war().FinishTerritoryBattle();
}

// --- The end

void TerritoryBattleWatchFrame::_showBattleEnd() {
    const int64_t winner = war().watchedWinner();
    const TerritoryConsortia* guild = winner > 0 ? war().GetTyConsortiaByID(uint32_t(winner)) : nullptr;
    show("CanvasWinFlag");
    enable("BtnOutWatch", false);
    // The flag of the winner's guild is shown in place of stars.
    BattleFinale::shine(m_shine, get<D_Canvas>("CanvasWinFlag.Head"),
                        {.won = true,
                         .light = BattleFinale::FortLight,
                         .stars = 0,
                         .word = guild ? text(guild->name) : GetTextInfo(TextNobody)});
    setPicture("CanvasWinFlag.FlagImg", war().GetTyConsoritiaFlagRes(winner > 0 ? uint32_t(winner) : 0));
}

void TerritoryBattleWatchFrame::NotifyTerritoryEnd() {
    if (!IsShow()) return;
    get("CanvasTime")->stopActions();
    SceneBattleProcessor::Instance()->EndBattle();
    m_untilFinish = 0;
    m_course.enter(BattleEnd);
    enable("BtnOutWatch", false);
    show("CanvasWinFlag", false);
}

void TerritoryBattleWatchFrame::leave() {
    get("CanvasTime")->stopActions();
    m_course.enter(BattleEnd);
    enable("BtnOutWatch", false);
    SceneBattleProcessor::Instance()->EndBattle();
    war().ReturnHomeFromTyBattle();
}
