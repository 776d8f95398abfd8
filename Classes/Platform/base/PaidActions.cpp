#include "Classes/Platform/base/PaidActions.h"

#include <array>

#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/Log.h"

namespace {

using K = PaidKind;
constexpr auto Returns = K::Returns;
constexpr auto Values = K::Values;

// In the order of E_PayAlertType. The number behind the feature is how many values the action needs. `words`
// are the numbers of title and text, or of the text alone: to read a text, search assets/text/en for
// Id="1653".
constexpr PaidKind kinds[] = {
    {PayBuild, "Town", 4},
    {PayUpgrade, "Town", 2},
    {PayRemove, "Town", 2},
    {PayEvolve, "Town", 2},
    {PaySpells, "PropRoom", 0, {.flags = Returns}},
    {PayUpgradeSpell, "PropRoom", 1, {.flags = Returns}},
    {PayTrain, "Barracks", 3, {.flags = Returns}},
    {PayUpgradeSoldier, "Barracks", 1, {.flags = Returns}},
    {PayBuilder, "Town", 0, {.words = {1653, 1654}}},
    {PayFinishWork, "Town", 0},
    {PayFinishTraining, "Barracks", 1},
    {PayFinishSoldierUpgrade, "Barracks", 0, {.flags = Returns}},
    {PayFinishSpellUpgrade, "PropRoom", 0, {.flags = Returns}},
    {PayHeroPlace, "Heroes", 0, {.flags = Returns, .words = 91001}},
    {PayFillStore, "Town", 2, {.flags = Returns}},
    {PayProtection, "Town", 1, {.flags = Returns}},
    {PayDungeon, "Dungeons", 0, {.flags = Returns, .words = {34019, 34020}, .fill = K::Price}},
    {PayUpgradeWalls, "Town", 1},
    {PayTalent, "Heroes", 1, {.flags = Returns, .words = 34520}},
    {PayHeroFromChips, "Heroes", 1, {.flags = Returns, .words = {Texts::Swap, Texts::SwapCollected}}},
    {PayAttack, "Visit", 0},
    {PayAttackNext, "Visit", 0},
    {PayRevive, "Heroes", 1, {.words = {Texts::Revive, 1820}}},
    {PayGuildPresentWithChips, "Guild", 1, {.flags = Returns, .words = {Texts::Give, 36055}}},
    {PayGuildPresentWithItem,
     "Guild",
     2,
     {.flags = Returns, .words = {Texts::Give, 34778}, .fill = Values, .from = 1}},
    {PayGuildPresent, "Guild", 1, {.flags = Returns, .words = {Texts::Give, 36054}}},
    {PayFoundGuild, "Guild", 0, {.flags = Returns}},
    {PayEditGuild, "Guild", 0, {.flags = Returns}},
    {PayRacingInfo, "Racing", 0},
    {PayGuildInvitation, "Chat", 0},
    {PayFinishRewardTask,
     "RewardTask",
     1,
     {.words = {40062, 40063}, .fill = Values, .from = 1, .asksWith = 2}},
    {PayRefreshRewardTasks, "RewardTask", 0, {.words = {40064, 40065}, .fill = Values, .asksWith = 1}},
    {PayDonateToTask, "RewardTask", 1, {.flags = K::OkIsDelayed}},
    {PayRewardTasks, "RewardTask", 0},
    {PayGuildBoss, "GuildBoss", 0, {.flags = K::Expires, .words = {0, 34275}}},
    {PayDraw, "Bag", 1},
    {PayRefreshShop, "Shop", 3, {.flags = Returns, .words = 42071, .fill = K::Rounds}},
    {PayBagCells, "Bag", 0, {.flags = Returns, .words = 42059}},
    {PaySandTableSnatch, "SandTable", 0, {.words = 34319}},
    {PaySandTableStamina, "SandTable", 0, {.flags = K::Limited, .words = 34339, .fill = K::Price}},
    {PayMissingSpells, "PropRoom", 0, {.flags = K::CoinsOnly, .words = {Texts::OneMoment, 0}}},
    {PaySandTableChest, "SandTable", 1, {.flags = Returns}},
    {PaySandTableEvent, "SandTable", 1, {.flags = Returns}},
    {PaySandTableBoss, "SandTable", 0, {.words = 34425}},
    {PayHeroPromotion, "Heroes", 1, {.flags = Returns}},
    {PayCleanHeroSetting, "HeroTeams", 1, {.flags = Returns}},
    {PayRecruit, "Heroes", 0, {.flags = Returns, .words = 34695}},
    {PayRecruitAsItems, "Heroes", 0, {.flags = Returns, .words = 34693}},
    {PayRecruitThree, "Heroes", 0, {.flags = Returns, .words = 34696}},
    {PayRecruitThreeAsItems, "Heroes", 0, {.flags = Returns, .words = 34694}},
    {PayRecruitFour, "Heroes", 0, {.flags = Returns, .words = 34696}},
    {PayRecruitFive, "Heroes", 0, {.flags = Returns, .words = 34694}},
    {PayGiftBag, "Gifts", 1, {.flags = Returns}},
    {PayUpgradePet, "Pets", 1, {.flags = Returns}},
    {PayPetEgg, "Pets", 3},
    {PayGuildDomainBuild, "GuildDomain", 4},
    {PayGuildDomainBuff, "GuildDomain", 2, {.flags = Returns}},
    {PayChampionshipAttempts, "Championship", 0, {.flags = Returns, .words = 117039, .fill = K::Price}},
    {PayChampionshipEdits, "Championship", 1, {.words = 117050}},
    {PaySoulArmAttribute, "SoulArms", 3, {.flags = Returns, .words = 117743, .fill = Values, .from = 1}},
    {PaySoulArmAttributeFull, "SoulArms", 0, {.flags = Returns, .words = 117751, .fill = K::Price}},
    {PaySoulArmAttributeMore, "SoulArms", 0, {.flags = Returns, .words = 117752, .fill = Values, .from = 1}},
    {PayUnchartedForce, "Uncharted", 0, {.words = 122002}},
    {PaySlotCoins, "Activity", 1, {.words = 121003, .fill = Values}},
    {PayHeroFate, "HeroFate", 0, {.flags = Returns}},
    {PayMultiPveCard, "Coop", 0, {.flags = Returns}},
    {PayGoblinTwice, "Goblin", 2, {.flags = K::Exactly, .words = 125011}},
    {PaySoulArmSkill, "SoulArms", 1, {.flags = Returns, .words = 117736}},
    {PayTreasure, "Activity", 2, {.flags = Returns}},
    {PayRecovery, "Recovery", 1, {.flags = Returns, .words = {1601, 2103}}},
    {PayFriendDial, "Friends", 0, {.words = 34947, .fill = K::Rounds}},
    {PayNobilityGift, "Nobility", 1, {.flags = Returns, .words = 34989}},
    {PayLimitedHero, "Heroes", 0, {.flags = Returns, .words = {Texts::OneMoment, 0}}},
    {PayTriggerGift, "Gifts", 2, {.flags = Returns, .words = 1674, .fill = K::Price}},
    {PayTriggerGiftPopup, "Gifts", 2, {.words = 1674, .fill = K::Price}},
    {PayTalentFull, "Heroes", 1, {.flags = Returns, .words = 36517}},
    {PaySoulArmSkillFull, "SoulArms", 1, {.flags = Returns, .words = 117783}},
    {PayRecruitFull, "Heroes", 0, {.flags = Returns, .words = 2012}},
    {PayRecruitAsItemsFull, "Heroes", 0, {.flags = Returns, .words = 2010}},
    {PayRecruitThreeFull, "Heroes", 0, {.flags = Returns, .words = 2013}},
    {PayRecruitThreeAsItemsFull, "Heroes", 0, {.flags = Returns, .words = 2011}},
    {PayHeroCamp, "HeroCamps", 0, {.flags = Returns}},
    {PayLuckyMall, "Activity", 3, {.flags = Returns}},
    {PayHeroInvasion, "HeroBattle", 2, {.flags = Returns, .words = 1674, .fill = Values, .from = 2}},
    {PayUpgradeHero, "Heroes", 0, {.flags = Returns}},
    {PayLottery, "Heroes", 0, {.flags = Returns, .words = 1674, .fill = Values}},
    {PayLotteryAsItems, "Heroes", 0, {.flags = Returns, .words = 1674, .fill = Values}},
    {PayLotteryFull, "Heroes", 0, {.flags = Returns, .words = 36539, .fill = Values, .from = 1}},
    {PayLotteryAsItemsFull, "Heroes", 0, {.flags = Returns, .words = 36538, .fill = Values, .from = 1}},
    {PayLotteryReceipts, "Heroes", 0, {.flags = Returns, .words = 36537, .fill = Values, .from = 1}},
    {PayLotteryReceiptsAsItems, "Heroes", 0, {.flags = Returns, .words = 36536, .fill = Values, .from = 1}},
    {PayCampBossInfo, "Camp", 1, {.flags = Returns, .words = {Texts::OneMoment, 0}}},
    {PayCampBossAttempts, "Camp", 0, {.flags = Returns, .words = {Texts::OneMoment, 0}}},
    {PayTeamDungeonReward, "TeamDungeon", 0, {.words = 36548}},
    {PayGuildHero, "Guild", 1, {.flags = Returns}},
    {PayTrainLost, "Barracks", 1},
    {PayTrainLostNow, "Barracks", 1},
    {PayOffer, "Shop", 0, {.flags = Returns}},
};
static_assert(hasRowForEach(kinds, &PaidKind::action, PayBuild, PayOffer));

// What features have added, by action. Row 0 is always empty: it is used for unknown numbers.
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
