#include "Classes/Logic/Uncharted/Player_Uncharted.h"

#include <cmath>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

namespace {

constexpr uint8_t NoCell = 255;
enum : uint32_t { TextCounted = 122020, TextPrepared = 122021, TextNextSeason = 122022, TextTired = 122023 };

StaticDB_Uncharted& tables() { return *StaticDB_Uncharted::Instance(); }

}  // namespace

Player_Uncharted* Player_Uncharted::Instance() {
    static Player_Uncharted lands;
    return &lands;
}

// --- The season

void Player_Uncharted::Clear() {
    m_status = Unknown;
    m_scoreSeconds = m_season = 0;
    m_newFloor = false;
    m_monsters.reset();
    m_wantedCell = m_requestedCell;  // so that `release` below doesn't request another cell
    m_reward = {};
    clearFloor();
    m_mapAsked.release();
    m_floorAsked.release();
    m_monstersAsked.release();
}

void Player_Uncharted::Update(float seconds) {
    if (m_status == Unknown) return;
    m_scoreSeconds = std::max(m_scoreSeconds - seconds, 0.f);
    if (m_season <= 0) return;
    m_season = std::max(m_season - seconds, 0.f);
    const bool hasEnded = m_season <= 0;
    if (!hasEnded) return;
    if (m_status == Running)
        m_status = Closed;
    else
        UnchartedPlayer::Instance()->ReturnHome();
}

void Player_Uncharted::HandleErrorStatus() {
    m_status = Closed;
    m_season = 0;
}

std::string Player_Uncharted::GetErrorStatusTime() const {
    const bool endIsKnown = m_season > 0;
    const std::string left =
        endIsKnown ? FormateTime(int64_t(std::ceil(m_season)), FormateSeconds) : secondsText(0);
    switch (Status(m_status)) {
        case Running: return endIsKnown ? "" : GetTextInfo(Texts::FogTooThick);
        case Closed:
            return endIsKnown ? engine::formatText(GetTextInfo(TextNextSeason), left)
                              : GetTextInfo(Texts::FogTooThick);
        case Ranking: return engine::formatText(GetTextInfo(TextCounted), left);
        case Prepares: return GetTextInfo(TextPrepared);
        case Unknown: break;
    }
    return "";
}

// --- The floor

bool Player_Uncharted::isLastFloor() const { return floor() >= tables().GetMightLim()->MaxNum; }

const T_UNC_PLOT* Player_Uncharted::GetPlotInfo(int cell) const {
    const auto* map = tables().GetMap(m_info.map.map);
    if (!map) return nullptr;
    const auto plot = map->find(uint16_t(cell));
    return plot == map->end() ? nullptr : &plot->second;
}

const UnchartedMonster* Player_Uncharted::GetMonster(int cell) const {
    for (const UnchartedMonster& monster : Message::entries(m_info.map.monsters, m_info.map.monsterCount))
        if (monster.cell == cell) return &monster;
    return nullptr;
}

int Player_Uncharted::GetKillGem() const {
    constexpr int usual = 20;
    const T_UNC_GROUP* group = tables().GetGroupInfo(m_info.map.group);
    return group ? group->KillGem : usual;
}

// --- Entering

// Sets an empty first floor, which the player also sees between two seasons.
void Player_Uncharted::clearFloor() {
    m_info = {};
    m_info.floor = 1;
    m_info.map.map = 1;
    m_info.map.bossCell = NoCell;
    m_info.map.noBoss = 1;
}

bool Player_Uncharted::GoToUncharted() {
    if (!GetMainPlayer()->CheckBattlePower(uint32_t(tables().GetMightLim()->MightLim)) ||
        GetMainPlayer()->GetBattleRequest())
        return false;
    Clear();
    m_mapAsked.take();
    RequestUnchartedInfo();
    Clouds::close([this] { openClouds(); });
    return true;
}

// Opens the clouds again, when they have closed and the server has answered: over the new floor, or over the
// old screen if the player can't enter.
void Player_Uncharted::openClouds() {
    if (m_mapAsked.isTaken() || m_floorAsked.isTaken() || Clouds::areClosing()) return;
    const auto mapState = UnchartedPlayer::Instance()->GetLoaderState();
    if (std::exchange(m_newFloor, false))
        UnchartedPlayer::Instance()->ChangeFloor();
    else if (mapState == UnchartedPlayer::Idle && canEnter())
        enter();
    else if (mapState == UnchartedPlayer::Idle || mapState == UnchartedPlayer::Runs)
        Clouds::open();
}

void Player_Uncharted::enter() {
    GameLogic::Instance()->SetGameState(StateUnchartedMap);
    UnchartedPlayer::Instance()->OnEnterForeground();
}

void Player_Uncharted::ReturnUnchartedFromBattle() { enter(); }

void Player_Uncharted::Server_RespUnchartedInfo(const MSG_RESP_UNCHARTED_INFO& m) {
    clearFloor();
    m_status = m.status;
    const bool scoreCounts = m_status == Running || m_status == Closed;
    const bool endIsKnown = scoreCounts || m_status == Ranking;
    if (m_status == Running) m_info = m;
    m_scoreSeconds = scoreCounts ? float(m.scoreSeconds) : 0;
    m_season = endIsKnown ? float(m.season) : 0;
    m_mapAsked.release();
    if (m.rewardWaits) RequestUnchartedSeasonReward();
}

// --- Floors

void Player_Uncharted::UnchartedRefresh(UnchartedMove kind) {
    if ((kind == UnchartedDown && isLastFloor()) || !m_floorAsked.take()) return;
    RequestUnchartedRefresh(kind);
    Clouds::close([this] { openClouds(); });
}

void Player_Uncharted::Server_RespUnchartedRefresh(const MSG_RESP_UNCHARTED_REFRESH& m) {
    if (m.result == UnchartedDone) return;  // what has changed follows in another message
    const bool walks = m.kind == UnchartedWalks;
    if (m.result == UnchartedOver) {
        HandleErrorStatus();
    } else if (walks && IsActive()) {
        m_info.sp = m.sp;
        m_info.map.heroCell = m.cell;
    }
    if (!walks) m_floorAsked.release();
}

void Player_Uncharted::Server_RespUnchartedSycnMapinfo(const MSG_RESP_UNCHARTED_SYNC_MAPINFO& m) {
    using Sync = MSG_RESP_UNCHARTED_SYNC_MAPINFO;
    if (m.kind == Sync::OnlySp && IsActive()) m_info.sp = m.sp;
    if (m.kind >= Sync::OnlySp) return;  // higher numbers have no known meaning
    m_info.score = m.score;
    m_info.reference = m.reference;
    m_info.sp = m.sp;
    m_info.floor = m.floor;
    m_info.freeResets = m.freeResets;
    m_info.passes = m.passes;
    m_info.map = m.map;

    const bool isNewFloor = m.kind != Sync::Moved && m.kind != Sync::Changed;
    if (!isNewFloor) return;
    const bool isMapShown = GameLogic::Instance()->GetState() == StateUnchartedMap;
    if (isMapShown) m_newFloor = true;
    if (m_floorAsked.isTaken())
        m_floorAsked.release();  // calls `openClouds`
    else if (isMapShown)
        openClouds();
}

// --- Stamina

void Player_Uncharted::UpdatePower(int sp) {
    if (!IsActive()) return;
    m_info.sp = uint16_t(sp);
    UnchartedPlayer::Instance()->SetSp(sp);
}

bool Player_Uncharted::hasSnack() { return playerItemUse->CanUseItem(TrailSnack); }

void Player_Uncharted::BuySp() {
    if (GetSp() >= tables().GetMightLim()->AfLim) return say(Texts::StaminaFull);
    if (!hasSnack()) return say(TextTired);
    FunctionHelp::WantToDo(HelpUseItem, TrailSnack, nullptr);
}

// --- Answers that screens wait for

void Player_Uncharted::MyRequestUnchartedMonsterLineup(int cell) {
    m_monsters.reset();
    m_wantedCell = cell;
    askMonsters();
}

void Player_Uncharted::askMonsters() {
    const bool waitsForOtherCell = !m_monstersAsked.take() && m_requestedCell != m_wantedCell;
    if (waitsForOtherCell) return;
    m_requestedCell = m_wantedCell;
    RequestUnchartedMonsterLineup(m_requestedCell);
}

void Player_Uncharted::Server_RespUnchartedMonsterLineup(const UnchartedMonsters& m) {
    // The message doesn't name its cell, which is that of the last request. `release` can send the next
    // request.
    const bool isOfOtherCell = m_requestedCell != m_wantedCell;
    m_monstersAsked.release();
    if (m.result == UnchartedOver) HandleErrorStatus();
    if (isOfOtherCell) return;
    if (m.result) Screens::close("UNC_MonsterFrame", false);
    if (m.result || !m.isThere) return;
    m_monsters = m;
    monstersKnown();
}

void Player_Uncharted::Server_RespUnchartedSeasonReward(const MSG_RESP_UNCHARTED_SEASON_REWARD& m) {
    if (m.result == UnchartedOver) HandleErrorStatus();
    if (!m.result) m_reward = m;
}
