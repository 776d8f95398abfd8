#include "Classes/Platform/base/PaidActions.h"

#include <array>

#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/Log.h"

namespace {

using K = PaidKind;
constexpr auto Returns = K::Returns;

// In the order of E_PayAlertType. Behind the feature: how many values the action needs, flags, the numbers of
// title and text (or of the text alone), and how the text is filled with values: see `PaidKind`. To read a
// text, search assets/text/en for its number: Id="1653".
constexpr PaidKind kinds[] = {
    {PayBuild, "Town", 4},
    {PayUpgrade, "Town", 2},
    {PayRemove, "Town", 2},
    {PayEvolve, "Town", 2},
    {PaySpells, "PropRoom", 0, Returns},
    {PayUpgradeSpell, "PropRoom", 1, Returns},
    {PayTrain, "Barracks", 3, Returns},
    {PayUpgradeSoldier, "Barracks", 1, Returns},
    {PayBuilder, "Town", 0, 0, {1653, 1654}},
    {PayFinishWork, "Town", 0},
    {PayFinishTraining, "Barracks", 1},
    {PayFinishSoldierUpgrade, "Barracks", 0, Returns},
    {PayFinishSpellUpgrade, "PropRoom", 0, Returns},
    {PayHeroPlace, "Heroes", 0, Returns, 91001},
    {PayFillStore, "Town", 2, Returns},
    {PayProtection, "Town", 1, Returns},
    {PayDungeon, "Dungeons", 0, Returns, {34019, 34020}, K::Price},
    {PayUpgradeWalls, "Town", 1},
    {PayTalent, "Heroes", 1, Returns, 34520},
    {PayHeroFromChips, "Heroes", 1, Returns, {Texts::Swap, Texts::SwapCollected}},
    {PayAttack, "Visit", 0},
    {PayAttackNext, "Visit", 0},
    {PayRevive, "Heroes", 1, 0, {Texts::Revive, 1820}},
    {PayGuildPresentWithChips, "Guild", 1, Returns, {Texts::Give, 36055}},
    {PayGuildPresentWithItem, "Guild", 2, Returns, {Texts::Give, 34778}, K::Values, 1},
    {PayGuildPresent, "Guild", 1, Returns, {Texts::Give, 36054}},
    {PayFoundGuild, "Guild", 0, Returns},
    {PayEditGuild, "Guild", 0, Returns},
    {PayRacingInfo, "Racing", 0},
    {PayGuildInvitation, "Chat", 0},
    {PayFinishRewardTask, "RewardTask", 1, 0, {40062, 40063}, K::Values, 1, 2},
    {PayRefreshRewardTasks, "RewardTask", 0, 0, {40064, 40065}, K::Values, 0, 1},
    {PayDonateToTask, "RewardTask", 1, K::OkIsDelayed},
    {PayRewardTasks, "RewardTask", 0},
    {PayGuildBoss, "GuildBoss", 0, K::Expires, {0, 34275}},
    {PayDraw, "Bag", 1},
    {PayRefreshShop, "Shop", 3, Returns, 42071, K::Rounds},
    {PayBagCells, "Bag", 0, Returns, 42059},
    {PaySandTableSnatch, "SandTable", 0, 0, 34319},
    {PaySandTableStamina, "SandTable", 0, K::Limited, 34339, K::Price},
    {PayMissingSpells, "PropRoom", 0, K::CoinsOnly, {Texts::OneMoment, 0}},
    {PaySandTableChest, "SandTable", 1, Returns},
    {PaySandTableEvent, "SandTable", 1, Returns},
    {PaySandTableBoss, "SandTable", 0, 0, 34425},
    {PayHeroPromotion, "Heroes", 1, Returns},
    {PayCleanHeroSetting, "HeroTeams", 1, Returns},
    {PayRecruit, "Heroes", 0, Returns, 34695},
    {PayRecruitAsItems, "Heroes", 0, Returns, 34693},
    {PayRecruitThree, "Heroes", 0, Returns, 34696},
    {PayRecruitThreeAsItems, "Heroes", 0, Returns, 34694},
    {PayRecruitFour, "Heroes", 0, Returns, 34696},
    {PayRecruitFive, "Heroes", 0, Returns, 34694},
    {PayGiftBag, "Gifts", 1, Returns},
    {PayUpgradePet, "Pets", 1, Returns},
    {PayPetEgg, "Pets", 3},
    {PayGuildDomainBuild, "GuildDomain", 4},
    {PayGuildDomainBuff, "GuildDomain", 2, Returns},
    {PayChampionshipAttempts, "Championship", 0, Returns, 117039, K::Price},
    {PayChampionshipEdits, "Championship", 1, 0, 117050},
    {PaySoulArmAttribute, "SoulArms", 3, Returns, 117743, K::Values, 1},
    {PaySoulArmAttributeFull, "SoulArms", 0, Returns, 117751, K::Price},
    {PaySoulArmAttributeMore, "SoulArms", 0, Returns, 117752, K::Values, 1},
    {PayUnchartedForce, "Uncharted", 0, 0, 122002},
    {PaySlotCoins, "Activity", 1, 0, 121003, K::Values},
    {PayHeroFate, "HeroFate", 0, Returns},
    {PayMultiPveCard, "Coop", 0, Returns},
    {PayGoblinTwice, "Goblin", 2, K::Exactly, 125011},
    {PaySoulArmSkill, "SoulArms", 1, Returns, 117736},
    {PayTreasure, "Activity", 2, Returns},
    {PayRecovery, "Recovery", 1, Returns, {1601, 2103}},
    {PayFriendDial, "Friends", 0, 0, 34947, K::Rounds},
    {PayNobilityGift, "Nobility", 1, Returns, 34989},
    {PayLimitedHero, "Heroes", 0, Returns, {Texts::OneMoment, 0}},
    {PayTriggerGift, "Gifts", 2, Returns, 1674, K::Price},
    {PayTriggerGiftPopup, "Gifts", 2, 0, 1674, K::Price},
    {PayTalentFull, "Heroes", 1, Returns, 36517},
    {PaySoulArmSkillFull, "SoulArms", 1, Returns, 117783},
    {PayRecruitFull, "Heroes", 0, Returns, 2012},
    {PayRecruitAsItemsFull, "Heroes", 0, Returns, 2010},
    {PayRecruitThreeFull, "Heroes", 0, Returns, 2013},
    {PayRecruitThreeAsItemsFull, "Heroes", 0, Returns, 2011},
    {PayHeroCamp, "HeroCamps", 0, Returns},
    {PayLuckyMall, "Activity", 3, Returns},
    {PayHeroInvasion, "HeroBattle", 2, Returns, 1674, K::Values, 2},
    {PayUpgradeHero, "Heroes", 0, Returns},
    {PayLottery, "Heroes", 0, Returns, 1674, K::Values},
    {PayLotteryAsItems, "Heroes", 0, Returns, 1674, K::Values},
    {PayLotteryFull, "Heroes", 0, Returns, 36539, K::Values, 1},
    {PayLotteryAsItemsFull, "Heroes", 0, Returns, 36538, K::Values, 1},
    {PayLotteryReceipts, "Heroes", 0, Returns, 36537, K::Values, 1},
    {PayLotteryReceiptsAsItems, "Heroes", 0, Returns, 36536, K::Values, 1},
    {PayCampBossInfo, "Camp", 1, Returns, {Texts::OneMoment, 0}},
    {PayCampBossAttempts, "Camp", 0, Returns, {Texts::OneMoment, 0}},
    {PayTeamDungeonReward, "TeamDungeon", 0, 0, 36548},
    {PayGuildHero, "Guild", 1, Returns},
    {PayTrainLost, "Barracks", 1},
    {PayTrainLostNow, "Barracks", 1},
    {PayOffer, "Shop", 0, Returns},
};
static_assert(hasRowForEach(kinds, &PaidKind::action, PayBuild, PayOffer));

// Row 0 is always empty: it is used for unknown numbers.
std::array<PaidAction, std::size(kinds) + 1>& rows() {
    static std::array<PaidAction, std::size(kinds) + 1> actions;
    return actions;
}

}  // namespace

const PaidKind* PaidActions::kind(int action) {
    return action >= 1 && action <= int(std::size(kinds)) ? &kinds[action - 1] : nullptr;
}

void PaidActions::on(int action, PaidAction row) {
    if (!kind(action)) return engine::log("paid actions: there is no %d", action);
    if (rows()[action].run) engine::log("paid actions: two features want %d", action);
    rows()[action] = std::move(row);
}

const PaidAction& PaidActions::action(int action) { return rows()[kind(action) ? action : 0]; }

bool PaidActions::possible(int number, const PaidArgs& args) {
    const PaidKind* known = kind(number);
    if (!known || !action(number).run) return false;
    return known->flags & PaidKind::Exactly ? args.size() == known->values : args.size() >= known->values;
}

bool PaidActions::run(int number, const PaidArgs& args) {
    return possible(number, args) && action(number).run(args);
}

std::vector<MissingRow> PaidActions::missing() {
    std::vector<MissingRow> result;
    for (const PaidKind& row : kinds)
        if (!action(row.action).run)
            result.push_back({row.feature, "paid action " + std::to_string(row.action)});
    return result;
}
