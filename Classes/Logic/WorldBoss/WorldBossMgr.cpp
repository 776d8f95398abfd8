#include "Classes/Logic/WorldBoss/WorldBossMgr.h"

#include <algorithm>
#include <map>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/EventTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/WorldBoss/WorldBossOnePlayer.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/Countdown.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr float FreshFor = 60, AskAgainIn = 10;  // seconds

enum : uint32_t {
    TextNotOpen = 31727,
    TextTryAgain = 44019,
    TextNoMoreToday = 60312,
    TextLeaderOver = 110061,
    TextRate = 110072,
    TextCounted = 110074,
    TextRuns = 110075,
    TextBonus = 110079,
    TextOver = 110082,
    TextNoShare = 110093
};

uint32_t textOver(int activity) { return activity == WBLeader ? TextLeaderOver : TextOver; }

// Adds the items of a band to the rewards. Equal items are added up.
void addItems(std::vector<T_WorldRewardItem>& rewards, const T_WorldReward& band) {
    for (const T_WorldRewardItem& item : band.items) {
        const auto same = std::ranges::find(rewards, item.id, &T_WorldRewardItem::id);
        if (same == rewards.end())
            rewards.push_back(item);
        else
            same->count += item.count;
    }
}

}  // namespace

WorldBossMgr* WorldBossMgr::Instance() {
    static WorldBossMgr boss;
    return &boss;
}

// --- The event

void WorldBossMgr::Clear() {
    m_state = Waits;
    m_asked.release();
    m_trickAsked.release();
    m_coolTime = m_refresh = 0;
    std::fill(std::begin(m_rewardTime), std::end(m_rewardTime), 0.f);
    m_info = {};
    m_self = {};
}

void WorldBossMgr::MyRequestWorldBossInfo() {
    if (!m_asked.take()) return;
    m_refresh = FreshFor;
    RequestWorldBossInfo();
}

void WorldBossMgr::Server_RespWorldBossInfo(const MSG_RESP_WORLDBOSS_INFO& message) {
    m_asked.release();
    m_info = message;
    m_info.user = GetMainPlayer()->GetUserId();
    std::copy(std::begin(m_info.rewardSeconds), std::end(m_info.rewardSeconds), m_rewardTime);
    m_coolTime = float(m_info.secondsToOpen);
    if (isOpen())
        m_state = Open;
    else if (m_info.secondsToOpen)
        m_state = Waits;
    else
        askAgainLater();
    changed();
}

void WorldBossMgr::askAgainLater() {
    m_state = AsksAgain;
    m_coolTime = AskAgainIn;
}

void WorldBossMgr::Update(float seconds) {
    if (!IsInit()) return requestForOpenScreens();
    constexpr float tolerance = 0.05f;  // a tick of almost a second counts as a whole second
    m_info.leaderSeconds -= std::min(uint32_t(seconds + tolerance), m_info.leaderSeconds);
    if (m_state == Open) m_coolTime = 0;
    bool isOld = false;
    if (countDown(m_coolTime, seconds)) {
        if (m_state == Waits)
            askAgainLater();  // the event should open now
        else
            isOld = true;
    }
    for (float& left : m_rewardTime) isOld |= countDown(left, seconds);
    isOld |= countDown(m_refresh, seconds);
    if (isOld) {
        m_refresh = 0;
        requestForOpenScreens();
    }
}

void WorldBossMgr::requestForOpenScreens() {
    for (const std::string& screen : Screens::names())
        if (screen.starts_with("WorldBoss") && Screens::isShown(screen)) return MyRequestWorldBossInfo();
}

// --- An activity

std::string WorldBossMgr::GetActivityCompleteRateDes(int activity) const {
    // Half of the last digit: is subtracted so that 99.999 isn't rounded to 100.
    constexpr float half = 0.005f;
    return formatText(GetTextInfo(TextRate),
                      percentText(formatText("%0.2f", std::max(m_info.rate[activity] - half, 0.f))));
}

uint32_t WorldBossMgr::whyNotNow(int activity) const {
    if (!isOpen()) return Texts::FogTooThick;
    if (isCompleted(activity)) return textOver(activity);
    const bool needsChallenge = activity != WBDonation;
    return needsChallenge && !m_self.challenges[activity] ? Texts::OftenEnough : 0;
}

void WorldBossMgr::useChallenge(int activity) {
    uint8_t& left = m_self.challenges[activity];
    if (left) --left;
}

void WorldBossMgr::handleError(WB_ERROR error, int activity) {
    switch (error) {
        case WB_Challenge::Granted: return;
        case WB_Challenge::NoneLeft: m_self.challenges[activity] = 0; return say(Texts::OftenEnough);
        case WB_Challenge::Closed:
            m_info.isOpen = 0;
            MyRequestWorldBossInfo();
            return say(textOver(activity));
        case WB_Challenge::Over:
            m_info.completed[activity] = 1;
            m_info.rate[activity] = 100;
            MyRequestWorldBossInfo();
            return say(textOver(activity));
        case WB_Challenge::Failed:
        case WB_Challenge::Refused: return say(Texts::NotNow);
        case WB_Challenge::TryAgain: return say(TextTryAgain);
    }
}

// --- The series of small games

void WorldBossMgr::MyRequestChallengeTrick() {
    if (m_trickAsked.take()) RequestChallengeTrick();
}

void WorldBossMgr::Server_RespChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run) {
    m_trickAsked.release();
    if (run.result != WB_Challenge::Granted) return handleError(WB_ERROR(run.result), WBTrick);
    useChallenge(WBTrick);
    m_self.lastScore = run.score;
    m_self.score += run.score;
}

void WorldBossMgr::Server_RespGetTrickEvent(const MSG_RESP_WORLDBOSS_GETTRICKEVENT& event) {
    if (event.result) handleError(WB_Challenge::Failed, WBTrick);
}

void WorldBossMgr::Server_RespDealTrickEvent(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& end) {
    if (end.result) return handleError(WB_Challenge::Failed, WBTrick);
    m_self.lastScore += uint32_t(end.points);
    m_self.score = end.score;
}

// --- The battles

HeroIds WorldBossMgr::leaderHeroes() {
    return UserLocalData::Instance()->fighters(LocalWorldBoss, MostHeroes);
}

void WorldBossMgr::DoRequestWorldBossLegionStart() {
    if (isCompleted(WBLeader)) return say(TextLeaderOver);
    if (!m_self.challenges[WBLeader]) return say(TextNoMoreToday);
    if (!Battles::setOut({BattleLegionLeader, DungePlayer::Instance(), Battles::NoWayBack})) return;
    Interlude::whenCovered([] { Screens::close("WorldBossActivityLeaderFrame", false); });
    RequestWorldBossLegionStart(LegionLeader, leaderHeroes());
}

void WorldBossMgr::Server_RespWorldBossLegionStart(const MSG_RESP_WORLDBOSS_LEGIONSTART& m) {
    const bool isLeader = m.kind == LegionLeader, begins = m.result == WB_Challenge::Granted;
    const int activity = isLeader ? WBLeader : WBLegion;
    if (begins) useChallenge(activity);
    if (!Battles::answered(isLeader ? BattleLegionLeader : BattleLegionDefence)) return changed();
    if (!begins) {
        handleError(WB_ERROR(m.result), activity);
        Battles::giveUp();
    }
    if (!isLeader)
        GetWorldBossOnePlayer()->Server_RespWorldBossLegionStart(begins);
    else if (begins)
        beginLeaderBattle();
    changed();
}

void WorldBossMgr::beginLeaderBattle() {
    Player* player = GetMainPlayer();
    player->ClearBattleObj();
    for (int32_t hero : leaderHeroes()) player->battleSet.heroes.push_back(uint32_t(hero));
    const T_WB_Leader* leader = worldTables().GetWorldBossLeaderRes(m_info.leader);
    DungePlayer::Instance()->Server_RespWorldBossLegionStart(leader);
}

void WorldBossMgr::Server_RespWorldBossLegionAttackResult(
    const MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT& result) {
    if (result.kind == LegionDefence) {
        m_self.lastLegionDamage = result.damage;
        m_self.legionDamage = std::max(m_self.legionDamage, result.damage);
        return;
    }
    // The best battle is the one in which the leader died most often. Among equal ones, the damage decides.
    if (std::pair(result.kills, result.damage) > std::pair(m_self.leaderKills, m_self.leaderDamage)) {
        m_self.leaderKills = result.kills;
        m_self.leaderDamage = result.damage;
    }
}

// --- Donations

void WorldBossMgr::Server_RespDonateRes(const MSG_RESP_WORLDBOSS_DONATERES& m) {
    if (m.result == WB_Challenge::Granted) {
        m_self.donation = m.donation;
        std::copy(std::begin(m.donated), std::end(m.donated), m_self.donated);
        if (m.rate > m.UsualRate && m.bonus)
            say(formatText(GetTextInfo(TextBonus), int(m.bonus)));
        else
            say(Texts::ThankYou);
    } else {
        handleError(m.result == WB_Challenge::Over ? WB_Challenge::Over : WB_Challenge::Failed, WBDonation);
    }
    changed();
}

std::string WorldBossMgr::FormatThousandsSeparator(int64_t value) {
    constexpr int64_t small = 9999;
    return value <= small ? std::to_string(std::max<int64_t>(value, 0)) : amountText(value);
}

// --- Rewards

WorldBossMgr::WB_RewardStatus WorldBossMgr::GetRewardStatus(int activity) const {
    if (!isCompleted(activity)) return isOpen() ? RewardRuns : RewardClosed;
    if (m_rewardTime[activity] > 0) return RewardStillCounted;
    if (!m_self.rank[activity]) return RewardNone;
    return m_self.collected >> activity & 1 ? RewardTaken : RewardReady;
}

void WorldBossMgr::ShowRewardErrorMsg(WB_RewardStatus status) {
    switch (status) {
        case RewardClosed: return say(TextNotOpen);
        case RewardRuns: return say(TextRuns);
        case RewardNone: return say(TextNoShare);
        case RewardStillCounted: return say(TextCounted);
        case RewardTaken: return say(Texts::NotNow);
        case RewardReady: return;
    }
}

int64_t WorldBossMgr::rewardValue(int activity) const {
    return activity == WBDonation ? m_self.donation : m_self.rank[activity];
}

std::vector<T_WorldRewardItem> WorldBossMgr::GetReward(int activity, int64_t value) {
    std::vector<T_WorldRewardItem> rewards;
    const T_WorldRewardInfo* table = worldTables().GetWorldRewardInfo(rewardTableOf(activity));
    if (!table) return rewards;
    const auto reachesValue = [value](const T_WorldReward& band) { return !band.to || band.to >= value; };
    if (activity != WBDonation) {
        const auto band = std::ranges::find_if(table->bands, reachesValue);
        if (band != table->bands.end()) addItems(rewards, *band);
        return rewards;
    }
    // Players who donate get the rewards of all steps that they have reached. The lowest step is the last
    // band.
    for (auto step = table->bands.rbegin(); step != table->bands.rend() && step->from <= value; ++step) {
        addItems(rewards, *step);
        if (reachesValue(*step)) break;
    }
    return rewards;
}

WorldBossMgr::WB_RewardStatus WorldBossMgr::MyRequestWorldGainReward(int activity) {
    const WB_RewardStatus status = GetRewardStatus(activity);
    if (status != RewardReady) return status;
    m_self.collected = uint16_t(m_self.collected | 1 << activity);
    RequestWorldGainReward(activity);
    changed();
    return status;
}

void WorldBossMgr::Server_RespWorldGainReward(const MSG_RESP_WORLDBOSS_GAINREWARD& m) {
    using Answer = MSG_RESP_WORLDBOSS_GAINREWARD;
    // The text of `Failed` would fit `TakenAlready` better. It has to stay so, as all devices do the same.
    switch (Answer::Result(m.result)) {
        case Answer::Given: return say(Texts::PlaceHasPaid);
        case Answer::StillRuns: say(TextRuns); break;
        case Answer::StillCounted: say(TextCounted); break;
        case Answer::Failed: say(Texts::ThisOneIsYours); break;
        case Answer::TakenAlready: say(Texts::NotNow); break;
        case Answer::NoRoom: say(Texts::BagTooFull); break;
    }
    MyRequestWorldBossInfo();  // corrects `collected`, which the request has set
}

// --- Installation

void InstallWorldBoss() {
    InstallWorldBossTown();
    WorldBossMgr* boss = WorldBossMgr::Instance();
    PlayerHub::on(PlayerHub::Clear::WorldBoss, [=] { boss->Clear(); });
    PlayerHub::on(PlayerHub::Tick::WorldBoss, [=](float seconds) { boss->Update(seconds); });
    Messages::on(*boss, &WorldBossMgr::Server_RespWorldBossInfo);
    Messages::on<MSG_RESP_WORLDBOSS_SELF>([=](auto& m) {
        boss->m_self = m;
        boss->m_self.user = GetMainPlayer()->GetUserId();
        boss->changed();
    });
    Messages::on(*boss, &WorldBossMgr::Server_RespDonateRes);
    Messages::on(*boss, &WorldBossMgr::Server_RespWorldBossLegionStart);
    Messages::on(*boss, &WorldBossMgr::Server_RespWorldGainReward);
    // The battle against the leader has its own spells, each of which can be cast once.
    BattleHub::get().modes[StateWorldBossLegion].spells = {
        .levels =
            [] {
                std::map<uint16_t, int> levels;
                for (uint8_t spell : worldTables().worldBossSpells()) levels[spell] = 1;
                return levels;
            },
        .used =
            [](uint16_t spell) {
                constexpr int nowhere = -1, unusedPercent = 0;
                GetMainPlayer()->BattleLosing(UsedWorldBossSpell, spell, nowhere, unusedPercent);
            }};
    Messages::on<MSG_RESP_WORLDBOSS_CHALLENGENUM>([=](auto& m) {
        boss->m_self.challenges[WBLegion] = m.legion;
        boss->m_self.challenges[WBTrick] = m.trick;
        boss->m_self.challenges[WBLeader] = m.leader;
        boss->changed();
    });
}
