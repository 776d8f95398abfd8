#include "Classes/Logic/BestOfThree/BestOfThree.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Heroes.h"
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

enum : uint32_t { TextOpponentGone = 34142, TextRewardPaid = 34503, TextLineupChanged = 34784 };

const Best3Limits& limits() { return arenaTables().best3Limits(); }

void closeLineups() { Screens::close("Best3TeamFrame", false); }
void closeScreens() {
    closeLineups();
    Screens::close("Best3RacingFrame", false);
}
void showSeason() { Screens::show("Best3RacingFrame"); }

// Locked while the answer to `askInfo` may open a screen. It isn't a member of the model, since `clear` copies
// all members, and a lock can't be copied.
RequestLock& infoAsked() {
    static RequestLock lock;
    return lock;
}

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
    if (info.key && GetBest3EmptyLineup() > 0)
        lineupsMissing(Best3Return::Season);
    else if (info.key && info.count >= Best3Opponents)
        showSeason();
    else
        askInfo();
    return true;
}

void BestOfThree::askInfo() {
    infoAsked().release();  // ends an earlier request, so that `take` counts its seconds anew
    infoAsked().take();
    RequestBest3Info();
}

void BestOfThree::ClearBest3Info() {
    info.key = 0;
    info.battles = info.refreshes = 0;
}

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
    const bool isOneEmpty = GetBest3EmptyLineup() > 0;
    if (info.rank) {
        if (isOneEmpty) return lineupsMissing(Best3Return::Season);
        return showSeason();
    }
    // Without a rank, the server doesn't have the player's line-ups yet.
    if (isOneEmpty) {
        m_lineups = {};
        return lineupsMissing(Best3Return::Town);
    }
    if (m_offered) return lineupsMissing(Best3Return::Town);  // the server has refused the line-ups
    m_offered = true;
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
        case Answer::Shown: return rankingArrived(m);
        case Answer::NotOpen: return _handleBest3Error(NotOpen);
        case Answer::PageGone: return _handleBest3Error(PageGone);
    }
}

void BestOfThree::Server_RespBest3Reward(const MSG_RESP_BEST3_REWARD& m) {
    if (!m.refused) say(engine::formatText(GetTextInfo(TextRewardPaid), int(m.credits)));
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
            say(TextOpponentGone);
            closeLineups();
            return askInfo();
        case NoRefreshLeft: info.refreshes = limits().RefreshNumberMax; return say(Texts::OftenEnough);
        case PageGone: return RequestBest3Ranking(0);  // the first page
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
    return int(std::ranges::count(m_lineups, 0, &Best3Lineup::count));
}

bool BestOfThree::_checkBest3LineupValid(Best3Lineups& lineups) {
    std::set<int> families;  // families of which a hero already takes part
    const auto canTakePart = [&families](const Best3Hero& entry) {
        const Hero* hero = entry.id ? GetMainPlayer()->GetHeroById(entry.id) : nullptr;
        return hero && hero->fights() && entry.hasPosition() &&
               families.insert(hero->GetHeroInfo()->Mark).second;
    };
    bool changed = false;
    for (Best3Lineup& lineup : lineups) {
        Best3Lineup kept{};
        for (const Best3Hero& entry :
             Message::entries(lineup.heroes, std::min<int>(lineup.count, Best3Lineup::Most)))
            if (canTakePart(entry)) kept.heroes[kept.count++] = entry;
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
        LocalData_Lineup& cells = saved.emplace_back();
        std::iota(cells.positions.begin(), cells.positions.end(), uint8_t(1));
        for (const Best3Hero& hero : Message::entries(lineup.heroes, lineup.count))
            if (hero.hasPosition()) cells.heroes[hero.position - 1u] = hero.id;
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
        for (size_t cell = 0; cell < saved->heroes.size() && lineup.count < Best3Entries; ++cell) {
            if (!saved->heroes[cell] || !saved->positions[cell]) continue;
            Best3Hero& hero = lineup.heroes[lineup.count++];
            hero.id = uint8_t(saved->heroes[cell]);
            hero.position = saved->positions[cell];
        }
    }
    _checkBest3LineupValid(m_lineups);
}

void BestOfThree::Server_RespBest3GetLineup(const MSG_RESP_BEST3_GET_LINEUP& m) {
    SetBest3Lineup(m.lineups, SaveOnDevice);
    news(Best3News::Lineups);
}

void BestOfThree::Server_RespBest3SetLineup(const MSG_RESP_BEST3_SET_LINEUP& m) {
    using Answer = MSG_RESP_BEST3_SET_LINEUP;
    switch (Answer::Result(m.result)) {
        case Answer::Done: SetBest3Lineup(m.lineups, SaveOnDevice); return news(Best3News::Lineups);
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
    opponentLineupArrived(m);  // after a refusal, too: the screen closes the last opponent's line-ups
}

// --- A match

void BestOfThree::AttackBest3Player(int64_t opponent, const Order& order) {
    if (!Battles::setOut({.type = BattleBestOfThree, .enemy = ChoosePlayer::Instance(), .backSeconds = {}}))
        return;
    _checkBest3LineupValid(m_lineups);
    Best3Lineups byRound{};
    for (size_t i = 0; i < order.size(); ++i)
        if (order[i] >= 0 && size_t(order[i]) < byRound.size()) byRound[size_t(order[i])] = m_lineups[i];
    RequestBest3Battle(opponent, byRound);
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
    SetBest3Lineup(m.lineups, DontSave);  // now in the order of the rounds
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
        if (!battle.isLeft) matchIsOver(m);  // before the score changes, since the report shows the old one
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
        Messages::on<Record>([&record](const Record& arrived) { record = arrived; });
    };
    Messages::on<MSG_RESP_BEST3_BATTLE_OPPONENT_EX>([&match](auto& m) {
        match = {};
        match.otherArms = m;
    });
    keep(match.otherSkins);
    keep(match.ownArms);
    keep(match.ownSkins);
    keep(match.other);
}
