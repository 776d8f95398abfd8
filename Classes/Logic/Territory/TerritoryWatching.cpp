// Shows the battles for a fort to the player, one after the other. New ones are requested until the fort is
// decided.
#include <algorithm>

#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/Screens.h"

namespace {

constexpr float PollEvery = 10;  // seconds

bool isWatching() { return GameLogic::Instance()->GetState() == StateTerritoryWatch; }

}  // namespace

const TerritoryBattleVideoEx* ConsortiaTerritoryMgr::GetTyCurBattleVideo() const {
    return m_videos.empty() ? nullptr : &m_videos.front();
}

const TerritoryBattleVideoHeroAddAttr* ConsortiaTerritoryMgr::GetVideoHeroAddAttr(uint16_t video) const {
    const auto found = std::ranges::find(m_skins, video, &TerritoryBattleVideoHeroAddAttr::number);
    return found == m_skins.end() ? nullptr : &*found;
}

void ConsortiaTerritoryMgr::clearWatching() {
    m_nextIsAwaited = false;
    m_watchAsked.release();
    m_watching = NotWatching;
    m_watchedFort = 0;
    m_attacker = m_defender = 0;
    m_winner = NotDecided;
    m_videos.clear();
    m_video = {};
    m_skins.clear();
    m_untilPoll = 0;
}

void ConsortiaTerritoryMgr::MyRequestTerritoryWatch(int fort) {
    clearWatching();
    if (!fights() || !fort) return;
    m_watchedFort = fort;
    askForVideos();
}

void ConsortiaTerritoryMgr::askForVideos() {
    if (!fights() || !m_watchedFort || !m_watchAsked.take()) return;
    RequestTerritoryWatch(uint8_t(m_watchedFort), m_videos.empty() ? m_video.number : m_videos.back().number);
}

void ConsortiaTerritoryMgr::RespTerritoryWatch(const MSG_RESP_TERRITORY_WATCHEX& m) {
    // The player may have chosen another fort meanwhile.
    if (!m_watchAsked.isTaken() || m.fort != m_watchedFort) return;
    if (m.last) m_watchAsked.release();
    if ((m_world != OnMap && m_world != InBackground) || m_watching == Stopped) return;
    if (m.result) {
        m_untilPoll = 0;
        m_watching = Stopped;
        return;
    }
    if (m_watching == NotWatching) {
        m_attacker = m.attacker;
        m_defender = m.defender;
        m_untilPoll = PollEvery;
    }
    const bool same = m.attacker == m_attacker && m.defender == m_defender;
    const TerritoryBattleVideoEx video = m.video;
    if (same && m.count && video.number > m_video.number &&
        (m_videos.empty() || video.number > m_videos.back().number))
        m_videos.push_back(video);
    if (!m_videos.empty()) {
        m_watching = HasVideos;
        // The battle doesn't open over a window. When the window is closed, the next answer opens the battle.
        const bool isFree = isWatching() ? m_nextIsAwaited : !Screens::isWindowOpen();
        if (m.last && isFree) WatchTerritoryBattle();
    } else if (m_winner != NotDecided) {
        m_untilPoll = 0;
        m_watching = Stopped;
        if (m_nextIsAwaited) tellWatcher(FortDecided);
    }
}

void ConsortiaTerritoryMgr::RespTerritoryHeroAddAttr(const MSG_RESP_TERRITORY_WATCH_HEROADDATTR& m) {
    m_skins.push_back(m.skins);
}

// Shows the next battle. If two battles wait at the beginning, skips the first one.
void ConsortiaTerritoryMgr::WatchTerritoryBattle() {
    OnTYEnterBackground();
    if (!m_video.number && m_videos.size() == 2) {
        m_video = m_videos.front();
        m_videos.erase(m_videos.begin());
    }
    if (m_videos.empty()) return;
    const TerritoryBattleVideoEx& next = m_videos.front();
    const bool first = !isWatching();
    GetBattleWatchPlayer()->StartTerritoryWatch(next, GetVideoHeroAddAttr(next.number), first);
    if (first)
        GameStateMgr::Instance()->PushGameState(StateTerritoryWatch);
    else
        tellWatcher(BattleBegins);
}

void ConsortiaTerritoryMgr::tellWatcher(WatchNews news) {
    m_nextIsAwaited = news == NextIsAwaited;
    watchChanged(news);
}

void ConsortiaTerritoryMgr::FinishTerritoryBattle() {
    if (!m_videos.empty()) {
        m_video = m_videos.front();
        m_videos.erase(m_videos.begin());
    }
    checkWatching();
    tellWatcher(m_watching == WaitsForVideos ? NextIsAwaited
                : m_watching == HasVideos    ? BattleOver
                                             : FortDecided);
}

void ConsortiaTerritoryMgr::checkWatching() {
    constexpr size_t enough = 10;
    if (!m_watchedFort || !GetTerritoryFort(m_watchedFort)) {
        m_untilPoll = 0;
        m_watching = Stopped;
        return;
    }
    if (m_watching == Stopped && m_videos.empty()) return;
    m_watching = m_videos.empty() ? WaitsForVideos : HasVideos;
    if (m_videos.size() < enough) askForVideos();
}

void ConsortiaTerritoryMgr::poll(float seconds) {
    if (m_untilPoll <= 0) return;
    m_untilPoll -= seconds;
    if (m_untilPoll > 0) return;
    m_untilPoll = PollEvery;
    checkWatching();
}

void ConsortiaTerritoryMgr::ReturnHomeFromTyBattle() {
    Screens::close("TerritoryBattleWatchFrame", false);
    clearWatching();
    if (isWatching()) GameStateMgr::Instance()->PopGameState(StateTerritoryWatch);
}

// Reports to the servers, once per fort, that the next battle has failed to arrive three times.
void ConsortiaTerritoryMgr::LogWaitNextBattleTimeOver() {
    constexpr int patience = 3;
    if (++m_emptyPolls[m_watchedFort] != patience) return;
    MSG_REQUEST_TERRITORY_WATCH_LOG m{};
    m.attacker = m_attacker;
    m.defender = m_defender;
    m.fort = uint8_t(m_watchedFort);
    std::memcpy(m.video, &m_video, sizeof m.video);
    RequestTerritoryWatchLog(m);
}
