#include "Classes/Logic/Camp/Player_Camp.h"

#include <algorithm>
#include <cstring>
#include <span>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/Countdown.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/Random.h"

PerAccount<Player_Camp> playerCamp{PlayerHub::Clear::Camp};

namespace {

enum : uint32_t { TextStoresFull = 125620, TextBuffReturned = 125667, TextNeedsGuardian = 125668 };

void refresh(const char* screen) {
    if (Screens::isShown(screen)) Screens::showAgain(screen);
}

// Updates the gift bubble over the Folk Moot.
void showWaitingGifts() { SceneManager::GetInstance()->GetSelfScene()->UpdateHeroCampBuilding(); }

}  // namespace

bool Player_Camp::IsCampProtectorActive() { return isProtectorActive(); }

Building* Player_Camp::camp() {
    Building* moot = GetMainPlayer()->GetBuildingByBaseId(Houses::FolkMoot);
    return moot && moot->isA(HouseKind::FolkMoot) ? moot : nullptr;
}

void Player_Camp::CheckCampGuide() {
    StepManager& steps = *StepManager::Instance();
    if (!Player_Power::Instance()->IsFeatureOpen(FeatureCampDungeon)) return;
    // Without a Folk Moot, the guides that need it count as unfinished.
    if (!camp()) steps.ResetGuideSubStep(guideBit(Guide::CampDungeon) | guideBit(Guide::CampActive));
    const std::pair<Guide, bool> lessons[] = {{Guide::BuildingCamp, camp() != nullptr},
                                              {Guide::CampDungeon, playerCamp->progress() >= 1},
                                              {Guide::CampActive, IsCampProtectorActive()}};
    for (auto [guide, learned] : lessons) {
        const bool needsCamp = guide != Guide::BuildingCamp;
        if (steps.IsRunning() || (needsCamp && !camp())) return;
        if (steps.IsGuideFinish(guide)) continue;
        if (!learned) {
            steps.CheckGuideByFormShow(guide);
            return;
        }
        steps.FinishGuide(guide);
    }
}

// --- The floors

int Player_Camp::GetAttackCampDungeonId() const {
    return std::min<int>(m_progress, dungeonTables().lastCampDungeon());
}

void Player_Camp::AttackCampDungeon(int floor) const {
    if (!camp()) return;
    if (CampTeams::chosen().empty()) {
        say(Texts::NoLineup);
        return Screens::show("CampDungeonTeamFrame");
    }
    const T_CampDungeonInfo* row = dungeonTables().GetCampDungeonInfo(floor);
    const bool first = IsCampDungeonFirstAttack(floor);
    if (!row || (!first && !IsCampDungeonCanChallenge(floor))) return;
    // Only the first victory on a floor is rewarded.
    if (first && !_checkGetRewardValid(floorRewards(row->firstRewards), TextStoresFull)) return;
    CampTeams::setOut(floor);
}

std::vector<Goods> Player_Camp::floorRewards(std::vector<RewardResInfo> listed) {
    for (Goods& reward : listed) reward = rewardOf(CostKinds, reward);
    return listed;
}

// The model of the enemy has the floor in place of a user id.
int Player_Camp::floorInBattle() { return int(DungePlayer::Instance()->GetUserId()); }

// --- Daily gifts

void Player_Camp::fill(const MSG_RESP_ROLEINFO& role) {
    CampGift gifts[MostCampGifts];
    static_assert(sizeof gifts == sizeof role.campRewards);
    std::memcpy(gifts, role.campRewards, sizeof gifts);
    m_progress = role.camp;
    SetDailyReward(role.campRewardCount, gifts);
}

void Player_Camp::SetDailyReward(int count, const CampGift* gifts) {
    m_daily = rewardsOf(std::span(gifts, size_t(std::clamp(count, 0, MostCampGifts))));
}

bool Player_Camp::_checkGetRewardValid(const std::vector<Goods>& rewards, uint32_t storesFull, int factor) {
    std::vector<ItemInfo> items;
    for (const Goods& reward : rewards) {
        const int64_t amount = int64_t(reward.amount) * factor;
        if (reward.type == RewardItem) {
            items.push_back({uint16_t(reward.id), uint16_t(std::min<int64_t>(amount, UINT16_MAX))});
            continue;
        }
        // Heroes, pets and pledges can't be taken here: for them, there never is room.
        const int resource = reward.type <= RewardCredits ? kindOfResource(reward.type) : 0;
        if (!resource || IsPlayerResFull(resource, amount)) {
            say(storesFull);
            return false;
        }
    }
    const CItemMgr* bag = CItemMgr::Instance();
    const ADDITEM_ERROR error = bag->CheckAddBunchItemToBagValid(items);
    if (error) bag->ShowAddItemErrorTip(error, nullptr);
    return !error;
}

bool Player_Camp::CheckGainDailyRewardValid(int card) const {
    if (!camp() || m_daily.empty()) return false;
    const T_ItemInfo* item = card > 0 ? itemTables().GetItemDBInfo(uint16_t(card)) : nullptr;
    return _checkGetRewardValid(m_daily, Texts::NoStoreRoom, item ? item->Data : 1);
}

void Player_Camp::GainDailyReward(int card) {
    if (!camp()) return;
    GetMainPlayer()->PickUpGameObject(nullptr);
    RequestCampDungeonDayReward(card);
}

std::string Player_Camp::GetDailyRewardRes() const {
    constexpr const char* box = "ui/res/bag/box.png";
    if (m_daily.empty()) return box;
    const Goods& first = m_daily.front();
    if (first.type != RewardItem) return GetResIco(kindOfResource(first.type));
    const T_ItemInfo* item = itemTables().GetItemDBInfo(uint16_t(first.id));
    return item ? item->IconPath : box;
}

void Player_Camp::Server_RespUpdateCampDungeon(const MSG_RESP_UPDATE_CAMPDUNGEON& m) {
    m_progress = m.floor;
    if (m_asked) m_askIn = 0;  // the gifts needn't be requested again
    m_asked = false;
    SetDailyReward(m.count, m.gifts);
    showWaitingGifts();
    refresh("CampDungeonFrame");
}

void Player_Camp::Server_RespCampDungeonDayReward(const MSG_RESP_CAMP_DUNGEON_DAY_REWARD& message) {
    // The server has refused: asks which gifts are left.
    if (message.result) return RequestUpdateCampDungeon();
    m_daily.clear();
    showWaitingGifts();
    say(Texts::NowYours);
}

// --- The boss

void Player_Camp::ShowCampBoss() const {
    if (!camp()) return say(whyNoHouse(Houses::FolkMoot));
    if (!IsCampProtectorActive()) return say(TextNeedsGuardian);
    for (const char* screen : {"CampDungeonFrame", "CampBossFrame"})
        if (!Screens::isShown(screen)) Screens::show(screen);
}

int Player_Camp::GetCampBossHeroUp(const Hero& hero) const {
    const T_HeroInfo* row = hero.GetHeroInfo();
    const auto familiesWithBonus = Message::entries(m_info.heroes, m_info.heroCount);
    const bool hasBonus = row && std::ranges::count(familiesWithBonus, row->Mark) > 0;
    return hasBonus ? int(m_battle.heroBonus) : 0;
}

const T_HeroCamp* Player_Camp::GetBossReCamp() const {
    for (uint16_t race = 1; race <= RaceCount; ++race)
        if (const T_HeroCamp* row = heroCampTables().GetHeroCampInfo(race); row && row->CaRe == m_bossRace)
            return row;
    return nullptr;
}

int Player_Camp::GetCampBossLv(uint8_t index) const {
    const int last = m_info.levels - 1;
    return std::max(std::min<int>(index, last) * 10, 1);
}

std::string Player_Camp::GetStatusIcon() const {
    if (m_season == Unknown) return {};
    return hasRankReward() ? "ui/res/Protector/rewardbox.png" : "ui/res/Protector/entrance.png";
}

void Player_Camp::RequestGetCampBossReward() const {
    if (!m_info.giftCount || m_info.giftCount > MostCampGifts) return;
    const std::vector<Goods> rewards = rewardsOf(Message::entries(m_info.gifts, m_info.giftCount));
    if (_checkGetRewardValid(rewards, TextStoresFull)) RequestCampBossRankReward();
}

void Player_Camp::Server_RespCampBossSeasonInfo(const MSG_RESP_CAMP_BOSS_SEASON_INFO& message) {
    m_info = message;
    m_season = Season(m_info.state);
    m_seconds = float(m_info.seconds);
    // The message counts races from 0, `m_bossRace` from 1. A number that is too high stays as it is.
    m_bossRace = m_info.race < RaceCount ? m_info.race + 1 : m_info.race;
    refresh("CampDungeonFrame");
    refresh("CampBossFrame");
}

void Player_Camp::Server_RespCampBossRankReward(const MSG_RESP_CAMP_BOSS_BUY_INFO& message) {
    const uint8_t result = message.result;
    say(result == message.Done ? Texts::PlaceHasPaid : Texts::NotNow);
    if (result == message.Done || result == message.Refused) m_info.giftCount = 0;
    refresh("CampDungeonFrame");
}

void Player_Camp::Server_RespCampBossSynInfo(const MSG_RESP_CAMP_BOSS_SYN_INFO& m) {
    m_info.buff = m.buff;
    m_info.attempts = m.attempts;
    m_info.bought = m.bought;
    m_info.level = m.level;
    refresh("CampBossFrame");
}

void Player_Camp::Server_RespCampBossBattle(const MSG_RESP_CAMP_BOSS_BATTLE& m) {
    if (!Battles::answered(BattleCampBoss)) return;
    if (m.result) return Battles::giveUp();
    m_battle = m;
    CampTeams::gatherForBoss();
    DungePlayer::Instance()->Server_RespCampBossBattle(m);
}

// --- Timers

void Player_Camp::Update(float seconds) {
    if (countDown(m_askIn, seconds)) {
        constexpr float untilRepeated = 60;
        m_askIn = untilRepeated;
        m_asked = true;
        RequestUpdateCampDungeon();
    }
    if (m_season == Unknown || !countDown(m_seconds, seconds)) return;
    RequestCampBossSeasonInfo();
    for (const char* screen : {"CampBossFrame", "CampBossTeamFrame", "CampRankFrame"})
        Screens::close(screen, true);
}

void Player_Camp::RefreshDailyData() {
    m_daily.clear();
    showWaitingGifts();
    Screens::close("CampDungeonDailyFrame", false);
    // A random delay, so that not all players send the request at once.
    constexpr float Soonest = 2, Spread = 5;
    m_asked = false;
    m_askIn = Soonest + Spread * float(engine::randomInt()) / float(INT32_MAX);
    if (!IsBossOpen()) return;
    m_info.attempts = uint8_t(dungeonTables().campBossAttempts());
    m_info.bought = 0;
    refresh("CampBossFrame");
}

void InstallCamp() {
    Messages::on(*playerCamp, &Player_Camp::Server_RespUpdateCampDungeon);
    Messages::on(*playerCamp, &Player_Camp::Server_RespCampDungeonDayReward);
    Messages::on(*playerCamp, &Player_Camp::Server_RespCampBossSeasonInfo);
    Messages::on(1866, *playerCamp, &Player_Camp::Server_RespCampBossRankReward);
    Messages::on(*playerCamp, &Player_Camp::Server_RespCampBossSynInfo);
    Messages::on(*playerCamp, &Player_Camp::Server_RespCampBossBattle);
    Messages::on<MSG_RESP_CAMP_BOSS_BUY_INFO>(1868, [](auto& m) {
        if (m.result == m.Done && m.kind == ReturnCampBuff) say(TextBuffReturned);
    });
    PlayerHub::on(PlayerHub::Tick::Camp, [](float seconds) { playerCamp->Update(seconds); });
    PlayerHub::on(PlayerHub::Daily::Camp, [] { playerCamp->RefreshDailyData(); });
    PlayerHub::on(PlayerHub::Snapshot::Camp, [](const MSG_RESP_ROLEINFO& role) { playerCamp->fill(role); });
    // Some families of heroes are stronger against the season's boss, and race bonuses count differently.
    BattleHub::get().modes[StateCampBoss].boost = [](const Hero& hero) {
        return HeroBoost{.percent = playerCamp->GetCampBossHeroUp(hero),
                         .raceBonusPercent = playerCamp->GetCampBossRepress(Player_Camp::RaceBonus),
                         .raceResistPercent = playerCamp->GetCampBossRepress(Player_Camp::RaceResist)};
    };
    Notices::on(Notices::CampGuide, [] {
        Player_Camp::CheckCampGuide();
        return StepManager::Instance()->IsRunning();
    });
    StepManager::due.listen([](Guide guide) {
        if (guide == Guide::BuildingCamp) Player_Camp::CheckCampGuide();
    });
    HomeNews::on(News::CampRewards, {.waits = [] { return !playerCamp->dailyRewards().empty(); },
                                     .open = [](Building*) { Screens::show("CampDungeonDailyFrame"); },
                                     .picture = [] { return playerCamp->GetDailyRewardRes(); }});
}
