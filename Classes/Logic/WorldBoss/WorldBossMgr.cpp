#include "Classes/Logic/WorldBoss/WorldBossMgr.h"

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
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr float FreshFor = 60, AskAgainIn = 10;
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
    m_state = isOpen() ? Open : m_info.secondsToOpen ? Waits : AsksAgain;
    m_coolTime = m_state == AsksAgain ? AskAgainIn : float(m_info.secondsToOpen);
    std::copy(std::begin(m_info.rewardSeconds), std::end(m_info.rewardSeconds), m_rewardTime);
    changed();
}

void WorldBossMgr::Update(float seconds) {
    if (!IsInit()) return updateOpenScreens();
    const auto runsOut = [seconds](float& left) {
        if (left <= 0) return false;
        left = std::max(left - seconds, 0.f);
        return left == 0;
    };
    m_info.leaderSeconds -= std::min(uint32_t(seconds + 0.05f), m_info.leaderSeconds);
    if (m_state == Open) m_coolTime = 0;
    bool isOld = false;
    if (runsOut(m_coolTime)) {
        if (m_state == Waits)
            m_coolTime = AskAgainIn;
        else
            isOld = true;
        m_state = AsksAgain;
    }
    for (float& left : m_rewardTime) isOld |= runsOut(left);
    isOld |= runsOut(m_refresh);
    if (isOld) {
        m_refresh = 0;
        updateOpenScreens();
    }
}

void WorldBossMgr::updateOpenScreens() {
    for (const std::string& screen : Screens::names())
        if (screen.starts_with("WorldBoss") && Screens::isShown(screen.c_str()))
            return MyRequestWorldBossInfo();
}

// --- An activity

std::string WorldBossMgr::GetActivityCompleteRateDes(int activity) const {
    constexpr float half = 0.005f;  // so that 99.999 isn't rounded to 100
    return formatText(GetTextInfo(TextRate),
                      percentText(formatText("%0.2f", std::max(m_info.rate[activity] - half, 0.f))));
}

uint32_t WorldBossMgr::whyNotNow(int activity) const {
    if (!isOpen()) return Texts::FogTooThick;
    if (isCompleted(activity)) return activity == WBLeader ? TextLeaderOver : TextOver;
    return activity != WBDonation && !m_self.challenges[activity] ? Texts::OftenEnough : 0;
}

void WorldBossMgr::handleError(WB_ERROR error, int activity) {
    const auto sayIsOver = [activity] { say(activity == WBLeader ? TextLeaderOver : TextOver); };
    switch (error) {
        case NoChallenge: m_self.challenges[activity] = 0; return say(Texts::OftenEnough);
        case EventClosed:
            m_info.isOpen = 0;
            MyRequestWorldBossInfo();
            return sayIsOver();
        case Completed:
            m_info.completed[activity] = 1;
            m_info.rate[activity] = 100;
            MyRequestWorldBossInfo();
            return sayIsOver();
        case Refused: return say(Texts::NotNow);
        case TryAgain: return say(TextTryAgain);
        case StillRuns: return say(TextRuns);
        case StillCounted: return say(TextCounted);
        case AlreadyTaken: return say(Texts::ThisOneIsYours);
        case NoRoom: return say(Texts::BagTooFull);
    }
}

void WorldBossMgr::failed(int result, int activity) {
    switch (WB_Challenge::Result(result)) {
        case WB_Challenge::Granted: return;
        case WB_Challenge::NoneLeft: return handleError(NoChallenge, activity);
        case WB_Challenge::Closed: return handleError(EventClosed, activity);
        case WB_Challenge::Over: return handleError(Completed, activity);
        case WB_Challenge::Failed:
        case WB_Challenge::Refused: return handleError(Refused, activity);
        case WB_Challenge::TryAgain: return handleError(TryAgain, activity);
    }
}

void WorldBossMgr::MyRequestChallengeTrick() {
    if (m_trickAsked.take()) RequestChallengeTrick();
}

void WorldBossMgr::Server_RespChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run) {
    m_trickAsked.release();
    failed(run.result, WBTrick);
    if (run.result) return;
    uint8_t& left = m_self.challenges[WBTrick];
    if (left) --left;
    m_self.lastScore = run.score;
    m_self.score += run.score;
}

void WorldBossMgr::Server_RespGetTrickEvent(const MSG_RESP_WORLDBOSS_GETTRICKEVENT& event) {
    if (event.result) handleError(Refused, WBTrick);
}

void WorldBossMgr::Server_RespDealTrickEvent(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result) {
    if (result.result) return handleError(Refused, WBTrick);
    m_self.lastScore += uint32_t(result.points);
    m_self.score = result.score;
}

// --- The legion

HeroIds WorldBossMgr::leaderHeroes() {
    return UserLocalData::Instance()->fighters(LocalWorldBoss, MostHeroes);
}

void WorldBossMgr::DoRequestWorldBossLegionStart() {
    if (isCompleted(WBLeader)) return say(TextLeaderOver);
    if (!m_self.challenges[WBLeader]) return say(TextNoMoreToday);
    if (!Battles::setOut({BattleLegionLeader, DungePlayer::Instance(), Battles::NoWayBack})) return;
    Screens::close("WorldBossActivityLeaderFrame", false);
    RequestWorldBossLegionStart(LegionLeader, leaderHeroes());
}

void WorldBossMgr::Server_RespWorldBossLegionStart(const MSG_RESP_WORLDBOSS_LEGIONSTART& m) {
    const bool leader = m.kind == LegionLeader;
    const int activity = leader ? WBLeader : WBLegion;
    if (uint8_t& left = m_self.challenges[activity]; !m.result && left) --left;
    if (!Battles::answered(leader ? BattleLegionLeader : BattleLegionDefence)) return changed();
    failed(m.result, activity);
    if (m.result) Battles::giveUp();
    if (!leader) {
        GetWorldBossOnePlayer()->Server_RespWorldBossLegionStart(!m.result);
    } else if (!m.result) {
        Player* player = GetMainPlayer();
        player->ClearBattleObj();
        for (int32_t hero : leaderHeroes()) player->battleSet.heroes.push_back(uint32_t(hero));
        DungePlayer::Instance()->Server_RespWorldBossLegionStart(
            worldTables().GetWorldBossLeaderRes(m_info.leader));
    }
    changed();
}

void WorldBossMgr::Server_RespWorldBossLegionAttackResult(
    const MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT& result) {
    if (result.kind == LegionDefence) {
        m_self.lastLegionDamage = result.damage;
        m_self.legionDamage = std::max(m_self.legionDamage, result.damage);
    } else if (std::pair(result.kills, result.damage) > std::pair(m_self.leaderKills, m_self.leaderDamage)) {
        m_self.leaderKills = result.kills;
        m_self.leaderDamage = result.damage;
    }
}

// --- Donations

void WorldBossMgr::Server_RespDonateRes(const MSG_RESP_WORLDBOSS_DONATERES& m) {
    if (m.result == WB_Challenge::Granted) {
        m_self.donation = m.donation;
        std::copy(std::begin(m.donated), std::end(m.donated), m_self.donated);
        if (m.rate > 100 && m.bonus)
            say(formatText(GetTextInfo(TextBonus), int(m.bonus)));
        else
            say(Texts::Thanks);
    } else {
        handleError(m.result == WB_Challenge::Over ? Completed : Refused, WBDonation);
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
    if (m_rewardTime[activity] > 0) return RewardCounted;
    if (!m_self.rank[activity]) return RewardNone;
    return m_self.collected >> activity & 1 ? RewardTaken : RewardReady;
}

void WorldBossMgr::ShowRewardErrorMsg(WB_RewardStatus status) {
    switch (status) {
        case RewardClosed: return say(TextNotOpen);
        case RewardRuns: return say(TextRuns);
        case RewardNone: return say(TextNoShare);
        case RewardCounted: return say(TextCounted);
        case RewardTaken: return say(Texts::NotNow);
        case RewardReady: return;
    }
}

int64_t WorldBossMgr::rewardValue(int activity) const {
    return activity == WBDonation ? m_self.donation : m_self.rank[activity];
}

// Players who donate get the rewards of all steps that they have reached.
std::vector<T_WorldRewardItem> WorldBossMgr::GetReward(int activity, int64_t value) {
    std::vector<T_WorldRewardItem> all;
    const T_WorldRewardInfo* table = worldTables().GetWorldRewardInfo(rewardTableOf(activity));
    if (!table) return all;
    const auto add = [&all](const T_WorldReward& band) {
        for (const T_WorldRewardItem& item : band.items) {
            const auto same = std::find_if(
                all.begin(), all.end(), [&](const T_WorldRewardItem& other) { return other.id == item.id; });
            if (same == all.end())
                all.push_back(item);
            else
                same->count += item.count;
        }
    };
    if (activity != WBDonation) {
        for (const T_WorldReward& band : table->bands)
            if (!band.to || band.to >= value) return add(band), all;
        return all;
    }
    for (auto band = table->bands.rbegin(); band != table->bands.rend() && band->from <= value; ++band) {
        add(*band);
        if (!band->to || band->to >= value) break;
    }
    return all;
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
    switch (Answer::Result(m.result)) {
        case Answer::Given: return say(Texts::PlaceHasPaid);
        case Answer::StillRuns: rewardRefused(StillRuns); break;
        case Answer::IsCounted: rewardRefused(StillCounted); break;
        case Answer::TakenAlready: rewardRefused(AlreadyTaken); break;
        case Answer::Failed: rewardRefused(Refused); break;
        case Answer::NoRoom: rewardRefused(NoRoom); break;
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
        [] {
            std::map<uint16_t, int> levels;
            for (uint8_t spell : worldTables().worldBossSpells()) levels[spell] = 1;
            return levels;
        },
        [](uint16_t spell) { GetMainPlayer()->BattleLosing(UsedWorldBossSpell, spell, -1, 0); }};
    Messages::on<MSG_RESP_WORLDBOSS_CHALLENGENUM>([=](auto& m) {
        boss->m_self.challenges[WBLegion] = m.legion;
        boss->m_self.challenges[WBTrick] = m.trick;
        boss->m_self.challenges[WBLeader] = m.leader;
        boss->changed();
    });
}
