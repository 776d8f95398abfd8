#include "Classes/UI/Territory/TerritoryBattleWatchFrame.h"

#include <algorithm>
#include <string>
#include <vector>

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
    TextGrumbles = 101012,
    TextWildGrumbles = 101013,
    TextSmallFort = 101014,  // the texts of the other `T_Ty_FortData::Look`s follow it
    TextEnough = 101020,
    TextWaiting = 101021
};

// Seconds. `Rounding` is added to a phase, so that its clock begins with the full number.
constexpr float BetweenSides = 0.12f, LightningLasts = 2, Rounding = 0.5f;

ConsortiaTerritoryMgr& war() { return *ConsortiaTerritoryMgr::Instance(); }

float longestFight() {
    constexpr float withoutTable = 120;
    const TerritoryConfig* config = territoryTables().GetTerritoryConfig();
    return config ? float(config->MaxBattleTime) : withoutTable;
}

// Called when the next battle hasn't arrived in time.
void giveUpWaiting() {
    say(Texts::NotNow);
    war().LogWaitNextBattleTimeOver();
    war().ReturnHomeFromTyBattle();
}

std::string defenderOf(const TerritoryBattleVideoEx& video) {
    if (!war().watchedDefender()) return GetTextInfo(TextWildGrumbles);
    return video.lineup ? GetTextInfo(TextGrumbles) : text(video.defenderName);
}

// What is shown in place of a guild's name if no guild holds the fort: how large it is.
std::string sizeOfFort() {
    using Fort = T_Ty_FortData;
    const Fort* fort = war().map().fort(war().watchedFort());
    const int look = fort ? std::clamp<int>(fort->show, Fort::SmallFort, Fort::Castle) : Fort::SmallFort;
    return GetTextInfo(TextSmallFort + uint32_t(look - Fort::SmallFort));
}

}  // namespace

TerritoryBattleWatchFrame::TerritoryBattleWatchFrame()
    : BaseFrame("TerritoryBattleWatch.xml"),
      m_course({{.id = WaitsForHeroes, .showsClock = false},
                {.id = Prepares, .seconds = 3 + Rounding, .then = [this] { ChangeStatus(Fights); }},
                {.id = Fights, .seconds = longestFight() + Rounding, .then = [this] { timeIsUp(); }},
                {.id = RoundEnd,
                 .seconds = 1.5f,
                 .showsClock = false,
                 .then = [] { war().WatchTerritoryBattle(); }},
                {.id = WaitsForNext, .seconds = 4.5f, .showsClock = false, .then = giveUpWaiting},
                {.id = BattleEnd, .showsClock = false}},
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
    for (const char* title : {"AttUserCanvs.LeftTitleLab", "DefUserCanvs.LeftTitleLab"})
        setText(title, TextWaiting);
}

void TerritoryBattleWatchFrame::_initData() {
    BaseFrame::_initData();
    show("CanvasWinFlag", false);
    m_winnerEffects.stop();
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
        m_winnerEffects.stop();
    }
    BaseFrame::Close(animated);
}

void TerritoryBattleWatchFrame::StartTerritoryWatch() {
    if (IsShow()) _initData();
}

// --- The battle

void TerritoryBattleWatchFrame::ChangeStatus(E_TerritoryBattleStatus status) {
    if (status == m_course.phase()) return;
    m_course.enter(status);
    if (!IsShow()) return;
    m_guardian.setVisible(status == Fights);
    switch (status) {
        case WaitsForHeroes:
            showSides();
            m_nextSide = 0;
            return _sendHero();
        case Fights: return fight();
        case BattleEnd: return _showBattleEnd();
        case Prepares:
        case RoundEnd:
        case WaitsForNext: return;
    }
}

void TerritoryBattleWatchFrame::_sendHero() {
    if (m_course.phase() != WaitsForHeroes) return;
    BattleWatchPlayer* watched = GetBattleWatchPlayer();
    if (!watched->GetWaitingEnterHeroCount(m_nextSide)) return ChangeStatus(Prepares);
    watched->DoTerritoryHeroEnter(E_Game_Camp_State(m_nextSide++));
    get("CanvasTime")
        ->run(Sequence::create(Delay::create(BetweenSides),
                               Call::create(bind(this, &TerritoryBattleWatchFrame::_sendHero))));
}

void TerritoryBattleWatchFrame::fight() {
    m_untilFinish = 0;
    SceneBattleInterface::Instance()->SetDefenderBattlePower(0, 0);  // there is no town to plunder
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
    fill({.canvas = "DefUserCanvs",
          .player = defenderOf(*video),
          .guildId = war().watchedDefender(),
          .withoutGuild = sizeOfFort(),
          .power = watched.power(CampDefender),
          .lineupsLeft = video->defendersLeft});
}

void TerritoryBattleWatchFrame::Update(float seconds) {
    if (!IsShow()) return;
    if (m_untilFinish <= 0) return m_course.update(seconds);
    m_untilFinish -= seconds;
    if (m_untilFinish <= 0) finishBattle();
}

void TerritoryBattleWatchFrame::FinishAttack() {
    if (IsShow() && m_course.phase() == Fights && m_untilFinish <= 0) finishBattle();
}

// Ends the battle. Lightning strikes all remaining heroes.
void TerritoryBattleWatchFrame::timeIsUp() {
    SceneBattleProcessor::Instance()->EndBattle();
    std::vector<const Hero*> all = GetBattleWatchPlayer()->heroes(CampAttacker);
    const std::vector<const Hero*> defenders = GetBattleWatchPlayer()->heroes(CampDefender);
    all.insert(all.end(), defenders.begin(), defenders.end());
    m_untilFinish = LightningLasts;
    if (!BattleNodes::strikeByLightning(all)) finishBattle();
}

void TerritoryBattleWatchFrame::finishBattle() {
    m_untilFinish = 0;
    war().FinishTerritoryBattle();
}

// --- The end

void TerritoryBattleWatchFrame::_showBattleEnd() {
    const auto holder = uint32_t(std::max<int64_t>(war().watchedWinner(), 0));  // 0: none
    const TerritoryConsortia* guild = war().GetTyConsortiaByID(holder);
    show("CanvasWinFlag");
    enable("BtnOutWatch", false);
    BattleFinale::shine(m_winnerEffects, get<D_Canvas>("CanvasWinFlag.Head"),
                        {.won = true,
                         .light = BattleFinale::FortLight,
                         .stars = 0,  // the flag is shown in their place
                         .word = guild ? text(guild->name) : GetTextInfo(TextWildGrumbles)});
    setPicture("CanvasWinFlag.FlagImg", war().GetTyConsoritiaFlagRes(holder));
}

void TerritoryBattleWatchFrame::NotifyTerritoryEnd() {
    if (!IsShow()) return;
    stopBattle();
    show("CanvasWinFlag", false);
}

void TerritoryBattleWatchFrame::leave() {
    stopBattle();
    war().ReturnHomeFromTyBattle();
}

// Ends the battle without showing who has the fort.
void TerritoryBattleWatchFrame::stopBattle() {
    get("CanvasTime")->stopActions();
    m_untilFinish = 0;
    m_course.enter(BattleEnd);
    enable("BtnOutWatch", false);
    SceneBattleProcessor::Instance()->EndBattle();
}
