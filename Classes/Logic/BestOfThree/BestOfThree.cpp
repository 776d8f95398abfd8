#include "Classes/Logic/BestOfThree/BestOfThree.h"

#include <algorithm>
#include <set>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

namespace {

constexpr size_t Places = Best3Lineup::Places;
enum : uint32_t { TextGone = 34142, TextPaid = 34503, TextLineupChanged = 34784 };

const Best3Limits& limits() { return arenaTables().best3Limits(); }

void closeLineups() { Screens::close("Best3TeamFrame", false); }
void closeScreens() {
    closeLineups();
    Screens::close("Best3RacingFrame", false);
}
RequestLock& infoAsked() {
    static RequestLock lock;
    return lock;
}
void showRivals() { Screens::show("Best3RacingFrame"); }

}  // namespace

BestOfThree* BestOfThree::Instance() {
    static BestOfThree model;
    return &model;
}

// --- The season

bool BestOfThree::GoToBest3Racing() {
    if (!Player_Power::Instance()->CheckFeatureOpen(FeatureBestOfThree)) {
        _handleBest3Error(NotOpen);
        return false;
    }
    m_offered = false;
    if (remaining <= 0) RequestBest3RemainTime();
    if (!info.key || !m_hasLineups) {
        if (UserLocalData::Instance()->LoadUserLocalData(LocalBestOfThree))
            _readBest3Lineup();
        else
            RequestBest3GetLineup();
    }
    if (!info.key) {
        askInfo();
    } else if (GetBest3EmptyLineup() > 0) {
        lineupsMissing(true);
    } else if (info.count >= Best3Opponents) {
        showRivals();
    } else {
        askInfo();
    }
    return true;
}

void BestOfThree::askInfo() {
    infoAsked().release();
    infoAsked().take();
    RequestBest3Info();
}

void BestOfThree::ClearBest3Info() { info.key = info.battles = info.refreshes = 0; }

void BestOfThree::_best3Update(float seconds) {
    if (remaining <= 0) return;
    remaining = std::max(remaining - seconds, 0.f);
    secondPassed(seconds);
}

int BestOfThree::battlesLeft() const { return std::max(limits().BattleNumberMax - info.battles, 0); }
int BestOfThree::refreshesLeft() const { return std::max(limits().RefreshNumberMax - info.refreshes, 0); }

const Best3Opponent* BestOfThree::opponent(int64_t user) const {
    for (const Best3Opponent& one : Message::entries(info.opponents, info.count))
        if (one.userId == user) return &one;
    return nullptr;
}

// Stores the opponents, sorted by their score, the highest first.
void BestOfThree::setOpponents(std::span<const Best3Opponent> opponents) {
    info.count = uint8_t(std::min(opponents.size(), std::size(info.opponents)));
    std::copy_n(opponents.begin(), info.count, info.opponents);
    std::stable_sort(info.opponents, info.opponents + info.count,
                     [](const auto& a, const auto& b) { return a.score > b.score; });
}

bool BestOfThree::ReqBest3Refresh() {
    if (!refreshesLeft()) {
        say(Texts::OftenEnough);
        return false;
    }
    ++info.refreshes;
    RequestBest3Refresh();
    return true;
}

void BestOfThree::Server_RespBest3Info(const MSG_RESP_BEST3_INFO& m) {
    if (m.result == m.NotOpen) return _handleBest3Error(NotOpen);
    info = m;
    setOpponents(Message::entries(m.opponents, m.count));
    if (!infoAsked().answered() || GameLogic::Instance()->GetState() != StateMainCity) return;
    const bool empty = GetBest3EmptyLineup() > 0;
    if (info.rank) {
        return empty ? lineupsMissing(true) : showRivals();
    }
    if (empty) m_lineups = {};
    // The server may not have the player's line-ups yet. If it refuses them, he has to choose others.
    if (empty || std::exchange(m_offered, true)) return lineupsMissing(false);
    RequestBest3SetLineup(m_lineups);
    askInfo();
}

void BestOfThree::Server_RespBest3Refresh(const MSG_RESP_BEST3_REFRESH& m) {
    using Answer = MSG_RESP_BEST3_REFRESH;
    switch (Answer::Result(m.result)) {
        case Answer::Done:
            setOpponents(Message::entries(m.opponents, m.count));
            return news(Best3News::Season);
        case Answer::NotOpen: return _handleBest3Error(NotOpen);
        case Answer::NoRefreshLeft: return _handleBest3Error(NoRefreshLeft);
    }
}

void BestOfThree::Server_RespBest3WinRefresh(const MSG_RESP_BEST3_WIN_REFRESH& m) {
    info.score = m.score;
    setOpponents(Message::entries(m.opponents, m.count));
    news(Best3News::Season);
}

void BestOfThree::Server_RespBest3Ranking(const MSG_RESP_BEST3_RANKING& m) {
    using Answer = MSG_RESP_BEST3_RANKING;
    switch (Answer::Result(m.result)) {
        case Answer::Shown: return ranked(m);
        case Answer::NotOpen: return _handleBest3Error(NotOpen);
        case Answer::PageGone: return _handleBest3Error(PageGone);
    }
}

void BestOfThree::Server_RespBest3Reward(const MSG_RESP_BEST3_REWARD& m) {
    if (!m.refused) say(engine::formatText(GetTextInfo(TextPaid), int(m.credits)));
    info.reward = 0;
    news(Best3News::Reward);
}

void BestOfThree::Server_RespBestSynNumber(const MSG_RESP_BEST3_SYN_NUMBER& m) {
    info.battles = m.battles;
    info.refreshes = m.refreshes;
    news(Best3News::Battles);
}

void BestOfThree::_handleBest3Error(BEST3_ERROR error) {
    switch (error) {
        case NotOpen: return closeScreens();
        case WrongLineup:
            closeLineups();
            say(Texts::TeamNotReady);
            _checkBest3LineupValid(m_lineups);
            return;
        case OpponentGone:
            say(TextGone);
            closeLineups();
            return askInfo();
        case NoRefreshLeft: info.refreshes = limits().RefreshNumberMax; return say(Texts::OftenEnough);
        case PageGone: return RequestBest3Ranking(0);
        case NoBattleLeft:
            info.battles = limits().BattleNumberMax;
            say(Texts::OftenEnough);
            return news(Best3News::Lineups);  // the player can choose the order again
        case LineupChanged: say(TextLineupChanged); return news(Best3News::Lineups);
    }
}

// --- Line-ups

int BestOfThree::GetBest3EmptyLineup() const {
    if (!m_hasLineups) return -1;
    return int(std::count_if(m_lineups.begin(), m_lineups.end(), [](const auto& one) { return !one.count; }));
}

bool BestOfThree::_checkBest3LineupValid(Best3Lineups& lineups) {
    std::set<int> families;
    bool changed = false;
    for (Best3Lineup& lineup : lineups) {
        Best3Lineup kept{};
        for (int i = 0; i < std::min<int>(lineup.count, Best3Lineup::Most); ++i) {
            const Best3Hero& entry = lineup.heroes[i];
            const Hero* hero = entry.id ? GetMainPlayer()->GetHeroById(entry.id) : nullptr;
            if (!hero || !hero->fights() || entry.position < 1 || entry.position > Places ||
                !families.insert(hero->GetHeroInfo()->Mark).second)
                continue;
            kept.heroes[kept.count++] = entry;
        }
        changed |= kept.count != lineup.count;
        lineup = kept;
    }
    return changed;
}

bool BestOfThree::SetBest3Lineup(const Best3Lineups& lineups, bool save) {
    m_lineups = lineups;
    m_hasLineups = true;
    if (_checkBest3LineupValid(m_lineups)) return false;
    if (save) _saveBest3Lineup();
    return true;
}

void BestOfThree::MakeBest3LineupValid() {
    if (m_hasLineups && _checkBest3LineupValid(m_lineups)) _saveBest3Lineup();
}

void BestOfThree::_saveBest3Lineup() const {
    std::vector<LocalData_Lineup> saved;
    for (const Best3Lineup& lineup : m_lineups) {
        LocalData_Lineup& one = saved.emplace_back();
        for (size_t i = 0; i < Places; ++i) one.positions[i] = uint8_t(i + 1);
        for (const Best3Hero& hero : Message::entries(lineup.heroes, lineup.count))
            if (hero.position >= 1 && hero.position <= Places) one.heroes[hero.position - 1u] = hero.id;
    }
    UserLocalData::Instance()->UpdateLocalLineup(LocalBestOfThree, saved);
    UserLocalData::Instance()->FlushData(LocalBestOfThree);
}

void BestOfThree::_readBest3Lineup() {
    m_lineups = {};
    m_hasLineups = true;
    for (int i = 0; i < int(m_lineups.size()); ++i) {
        const LocalData_Lineup* saved = UserLocalData::Instance()->GetLocalLineup(LocalBestOfThree, i);
        if (!saved) continue;
        Best3Lineup& lineup = m_lineups[size_t(i)];
        for (size_t slot = 0; slot < Places && lineup.count < std::size(lineup.heroes); ++slot) {
            if (!saved->heroes[slot] || !saved->positions[slot]) continue;
            Best3Hero& hero = lineup.heroes[lineup.count++];
            hero.id = uint8_t(saved->heroes[slot]);
            hero.position = saved->positions[slot];
        }
    }
    _checkBest3LineupValid(m_lineups);
}

void BestOfThree::Server_RespBest3GetLineup(const MSG_RESP_BEST3_GET_LINEUP& m) {
    SetBest3Lineup(std::to_array(m.lineups), true);
    news(Best3News::Lineups);
}

void BestOfThree::Server_RespBest3SetLineup(const MSG_RESP_BEST3_SET_LINEUP& m) {
    using Answer = MSG_RESP_BEST3_SET_LINEUP;
    switch (Answer::Result(m.result)) {
        case Answer::Done: SetBest3Lineup(std::to_array(m.lineups), true); return news(Best3News::Lineups);
        case Answer::NotOpen: return _handleBest3Error(NotOpen);
        case Answer::WrongLineup: return _handleBest3Error(WrongLineup);
    }
}

void BestOfThree::Server_RespBest3OpponentLineup(const MSG_RESP_BEST3_OPPONENT_LINEUP& m) {
    using Answer = MSG_RESP_BEST3_OPPONENT_LINEUP;
    switch (Answer::Result(m.result)) {
        case Answer::Shown: break;
        case Answer::NotOpen: _handleBest3Error(NotOpen); break;
        case Answer::OpponentGone: _handleBest3Error(OpponentGone); break;
    }
    looked(m);
}

// --- A match

void BestOfThree::AttackBest3Player(int64_t user, const std::array<int, 3>& order) {
    if (!Battles::setOut({BattleBestOfThree, ChoosePlayer::Instance(), {}})) return;
    _checkBest3LineupValid(m_lineups);
    Best3Lineups byRound{};
    for (size_t i = 0; i < order.size(); ++i)
        if (order[i] >= 0 && size_t(order[i]) < byRound.size()) byRound[size_t(order[i])] = m_lineups[i];
    RequestBest3Battle(user, byRound);
}

void BestOfThree::Server_RespBest3Battle(const MSG_RESP_BEST3_BATTLE_WITH_LINEUP& m) {
    if (!Battles::answered(BattleBestOfThree)) return;
    if (m.result) Battles::giveUp();
    using Answer = MSG_RESP_BEST3_BATTLE_WITH_LINEUP;
    switch (Answer::Result(m.result)) {
        case Answer::Granted: return beginMatch(m);
        case Answer::NotOpen: return _handleBest3Error(NotOpen);
        case Answer::NoBattleLeft: return _handleBest3Error(NoBattleLeft);
        case Answer::OpponentGone: return _handleBest3Error(OpponentGone);
        case Answer::WrongLineup: return _handleBest3Error(WrongLineup);
        case Answer::LineupChanged: return _handleBest3Error(LineupChanged);
    }
}

void BestOfThree::beginMatch(const MSG_RESP_BEST3_BATTLE_WITH_LINEUP& m) {
    ++info.battles;
    SetBest3Lineup(std::to_array(m.lineups), false);
    if (!Battles::arrived()) return;
    match.own = m;
    showRound(1);
}

void BestOfThree::Server_RespBest3BattleRound(const MSG_RESP_BEST3_BATTLE_ROUND& m) {
    Battles::matchResult(BattleBestOfThree, [=](const Battles::Fought& battle) {
        if (!battle.isLeft) roundIsOver(m);
    });
}

void BestOfThree::Server_RespBest3BattleResult(const MSG_RESP_BEST3_BATTLE_RESULT& m) {
    Battles::matchResult(BattleBestOfThree, [=, this](const Battles::Fought& battle) {
        if (!battle.isLeft) matchIsOver(m);  // first, since the report shows the old score
        info.score += m.score;
        news(Best3News::Season);
    });
}

void InstallBestOfThree() {
    BestOfThree* model = BestOfThree::Instance();
    Shortcuts::on("Player::GoToBest3Racing", [=](const ScreenTarget&) { return model->GoToBest3Racing(); });
    PlayerHub::on(PlayerHub::Tick::BestOfThree, [=](float seconds) { model->_best3Update(seconds); });
    PlayerHub::on(PlayerHub::Daily::BestOfThree, [=] {
        model->ClearBest3Info();
        closeScreens();
    });
    PlayerHub::onClear([=] { model->clear(); });

    Messages::on(*model, &BestOfThree::Server_RespBest3Info);
    Messages::on(*model, &BestOfThree::Server_RespBest3GetLineup);
    Messages::on(*model, &BestOfThree::Server_RespBest3SetLineup);
    Messages::on(*model, &BestOfThree::Server_RespBest3OpponentLineup);
    Messages::on(*model, &BestOfThree::Server_RespBest3Refresh);
    Messages::on(*model, &BestOfThree::Server_RespBest3Ranking);
    Messages::on(*model, &BestOfThree::Server_RespBest3BattleRound);
    Messages::on(*model, &BestOfThree::Server_RespBest3BattleResult);
    Messages::on(*model, &BestOfThree::Server_RespBest3WinRefresh);
    Messages::on(*model, &BestOfThree::Server_RespBest3Reward);
    Messages::on(*model, &BestOfThree::Server_RespBest3Battle);
    Messages::on(*model, &BestOfThree::Server_RespBestSynNumber);
    Messages::on<MSG_RESP_BEST3_REMAIN_TIME>([=](auto& m) { model->remaining = float(m.seconds); });

    // The messages of a match arrive in this order. The answer to the challenge is the last one, and begins
    // the match.
    BestOfThree::Match& match = model->match;
    const auto keep = []<class Record>(Record& record) {
        Messages::on<Record>([&record](const Record& news) { record = news; });
    };
    Messages::on<MSG_RESP_BEST3_BATTLE_OPPONENT_EX>([&match](auto& m) {
        match = {};
        match.otherArms = m;
    });
    keep(match.otherSkins);
    keep(match.ownArms);
    keep(match.ownSkins);
    keep(match.others);
}
