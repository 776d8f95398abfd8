// Shows the battles for a fort to the player, one after the other. New ones are requested until the fort is
// decided.
#include <algorithm>
#include <cstring>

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
    return m_watch.videos.empty() ? nullptr : &m_watch.videos.front();
}

const TerritoryBattleVideoHeroAddAttr* ConsortiaTerritoryMgr::GetVideoHeroAddAttr(uint16_t video) const {
    const auto found = std::ranges::find(m_watch.skins, video, &TerritoryBattleVideoHeroAddAttr::number);
    return found == m_watch.skins.end() ? nullptr : &*found;
}

void ConsortiaTerritoryMgr::clearWatching() {
    m_watchAsked.release();
    m_watch = {};
}

// --- Requesting videos

void ConsortiaTerritoryMgr::MyRequestTerritoryWatch(int fort) {
    clearWatching();
    if (!isWarOn() || !fort) return;
    m_watch.fort = fort;
    requestVideos();
}

uint16_t ConsortiaTerritoryMgr::newestVideo() const {
    return m_watch.videos.empty() ? m_watch.lastVideo.number : m_watch.videos.back().number;
}

void ConsortiaTerritoryMgr::requestVideos() {
    if (isWarOn() && m_watch.fort && m_watchAsked.take())
        RequestTerritoryWatch(uint8_t(m_watch.fort), newestVideo());
}

void ConsortiaTerritoryMgr::requestVideosIfFew() {
    constexpr size_t enough = 10;
    if (!GetTerritoryFort(m_watch.fort)) return stopRequestingVideos();
    if (m_watch.state == Stopped && m_watch.videos.empty()) return;
    m_watch.state = m_watch.videos.empty() ? AwaitsVideos : HasVideos;
    if (m_watch.videos.size() < enough) requestVideos();
}

void ConsortiaTerritoryMgr::stopRequestingVideos() {
    m_watch.untilPoll = 0;
    m_watch.state = Stopped;
}

void ConsortiaTerritoryMgr::pollVideos(float seconds) {
    if (m_watch.untilPoll <= 0) return;
    m_watch.untilPoll -= seconds;
    if (m_watch.untilPoll > 0) return;
    m_watch.untilPoll = PollEvery;
    requestVideosIfFew();
}

void ConsortiaTerritoryMgr::noteWinner(uint32_t guildId) {
    m_watch.winner = guildId;
    // The answer to this request shows that no battle follows, so that the player sees at once who has the
    // fort.
    if (m_watch.nextIsAwaited) requestVideos();
}

void ConsortiaTerritoryMgr::RespTerritoryWatch(const MSG_RESP_TERRITORY_WATCHEX& m) {
    // The player may have chosen another fort meanwhile.
    if (!m_watchAsked.isTaken() || m.fort != m_watch.fort) return;
    if (m.last) m_watchAsked.release();
    // After the war, no more battles are shown, although the map is still loaded.
    if ((m_mapState != OnMap && m_mapState != InBackground) || m_watch.state == Stopped) return;
    if (m.result) return stopRequestingVideos();
    if (m_watch.state == NotWatching) {
        m_watch.attacker = m.attacker;
        m_watch.defender = m.defender;
        m_watch.untilPoll = PollEvery;
    }
    const bool isSameFight = m.attacker == m_watch.attacker && m.defender == m_watch.defender;
    if (isSameFight && m.count && m.video.number > newestVideo()) m_watch.videos.push_back(m.video);
    if (!m_watch.videos.empty()) {
        m_watch.state = HasVideos;
        // The battle doesn't open over a window. When the window is closed, the next answer opens the battle.
        const bool mayOpen = isWatching() ? m_watch.nextIsAwaited : !Screens::isWindowOpen();
        if (m.last && mayOpen) WatchTerritoryBattle();
    } else if (m_watch.winner != NotDecided) {
        stopRequestingVideos();
        if (m_watch.nextIsAwaited) notifyWatcher(FortDecided);
    }
}

void ConsortiaTerritoryMgr::RespTerritoryHeroAddAttr(const MSG_RESP_TERRITORY_WATCH_HEROADDATTR& m) {
    m_watch.skins.push_back(m.skins);
}

// --- Showing videos

void ConsortiaTerritoryMgr::leaveVideo() {
    m_watch.lastVideo = m_watch.videos.front();
    m_watch.videos.erase(m_watch.videos.begin());
}

void ConsortiaTerritoryMgr::WatchTerritoryBattle() {
    OnTYEnterBackground();
    // If exactly two battles wait when the player begins to watch, the older one is skipped.
    if (!m_watch.lastVideo.number && m_watch.videos.size() == 2) leaveVideo();
    if (m_watch.videos.empty()) return;
    const TerritoryBattleVideoEx& next = m_watch.videos.front();
    const bool opensMap = !isWatching();
    GetBattleWatchPlayer()->StartTerritoryWatch(next, GetVideoHeroAddAttr(next.number), opensMap);
    if (opensMap)
        GameStateMgr::Instance()->PushGameState(StateTerritoryWatch);
    else
        notifyWatcher(BattleBegins);
}

void ConsortiaTerritoryMgr::notifyWatcher(WatchNews news) {
    m_watch.nextIsAwaited = news == NextIsAwaited;
    watchChanged(news);
}

void ConsortiaTerritoryMgr::FinishTerritoryBattle() {
    if (!m_watch.videos.empty()) leaveVideo();
    requestVideosIfFew();
    switch (m_watch.state) {
        case HasVideos: return notifyWatcher(BattleOver);
        case AwaitsVideos: return notifyWatcher(NextIsAwaited);
        case NotWatching:
        case Stopped: return notifyWatcher(FortDecided);
    }
}

void ConsortiaTerritoryMgr::ReturnHomeFromTyBattle() {
    Screens::close("TerritoryBattleWatchFrame");
    clearWatching();
    if (isWatching()) GameStateMgr::Instance()->PopGameState(StateTerritoryWatch);
}

void ConsortiaTerritoryMgr::LogWaitNextBattleTimeOver() {
    constexpr int patience = 3;
    if (++m_missingBattles[m_watch.fort] != patience) return;
    MSG_REQUEST_TERRITORY_WATCH_LOG m{};
    m.attacker = m_watch.attacker;
    m.defender = m_watch.defender;
    m.fort = uint8_t(m_watch.fort);
    std::memcpy(m.video, &m_watch.lastVideo, sizeof m.video);  // only the first part of `lastVideo`
    RequestTerritoryWatchLog(m);
}
