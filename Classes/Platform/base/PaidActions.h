// What the player can pay for, by number. The table in PaidActions.cpp has each action's question, how many
// values it needs, and whether the paying screen is shown again. The action's feature adds what happens after
// the payment, in its install function:
//     PaidActions::on(PayRevive, [](uint32_t hero) { RequestReviveHero(hero); });
// The payment window refuses actions without a function. If an action returns false, nothing counts as spent.
//
// An action that costs sparks and has no question of its own needs no number. Pass its function with the
// price:
//     PaidActions::askSparks(soup.price, [] { RequestEatSoup(); }, this);
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Platform/base/HubRow.h"
#include "Classes/Platform/base/Texts.h"

class FormBase;

// The actions that the player can pay for. The comment beside each lists its values.
enum E_PayAlertType {
    PayBuild = 1,           // kind of building, its time, column, row
    PayUpgrade = 2,         // building, time
    PayRemove = 3,          // building, time
    PayEvolve = 4,          // building, new kind, price
    PaySpells = 5,          // kinds
    PayUpgradeSpell = 6,    // spell
    PayTrain = 7,           // barracks, soldier, how many
    PayUpgradeSoldier = 8,  // soldier
    PayBuilder = 9,
    PayFinishWork = 10,      // building; none for an upgrade for team defence
    PayFinishTraining = 11,  // barracks
    PayFinishSoldierUpgrade = 12,
    PayFinishSpellUpgrade = 13,  // whether the player looks at the spell that is refined
    PayHeroPlace = 14,
    PayFillStore = 15,   // `FillCoins` or `FillDew`, amount; or `FillBasket`, 0, id
    PayProtection = 16,  // shield, hours
    PayDungeon = 17,
    PayUpgradeWalls = 18,   // walls
    PayTalent = 19,         // id of the hero
    PayHeroFromChips = 20,  // kind of hero
    PayAttack = 21,         // user, entrance, whether fallen heroes are revived first
    PayAttackNext = 22,
    PayRevive = 23,                 // id of the hero
    PayGuildPresentWithChips = 24,  // how many
    PayGuildPresentWithItem = 25,   // item, how many
    PayGuildPresent = 26,           // how much
    PayFoundGuild = 27,             // sparks that it takes besides coins
    PayEditGuild = 28,
    PayRacingInfo = 29,
    PayGuildInvitation = 30,
    PayFinishRewardTask = 31,    // task, how often today
    PayRefreshRewardTasks = 32,  // how often today
    PayDonateToTask = 33,        // task, amount, text, seconds to wait
    PayRewardTasks = 34,
    PayGuildBoss = 35,    // seconds left
    PayDraw = 36,         // 1, or 2 for ten
    PayRefreshShop = 37,  // refreshes done, how many are possible, shop
    PayBagCells = 38,
    PaySandTableSnatch = 39,
    PaySandTableStamina = 40,  // amount, how often it is still possible
    PayMissingSpells = 41,     // as PaySpells
    PaySandTableChest = 42,    // box
    PaySandTableEvent = 43,    // goods, by position
    PaySandTableBoss = 44,
    PayHeroPromotion = 45,     // id of the hero
    PayCleanHeroSetting = 46,  // stage
    PayRecruit = 47,           // 47 to 50: one or three heroes; `AsItems`: as keepsakes for the bag
    PayRecruitAsItems = 48,
    PayRecruitThree = 49,
    PayRecruitThreeAsItems = 50,
    PayRecruitFour = 51,  // nothing opens 51 and 52 at present
    PayRecruitFive = 52,
    PayGiftBag = 53,           // task
    PayUpgradePet = 54,        // pet
    PayPetEgg = 55,            // nest, type of egg, 1 (it is paid for)
    PayGuildDomainBuild = 56,  // kind, building, column, row
    PayGuildDomainBuff = 57,   // buff, what is done with it
    PayChampionshipAttempts = 58,
    PayChampionshipEdits = 59,     // number of the list, from 1
    PaySoulArmAttribute = 60,      // soul arm, thanks, sparks for locked attributes
    PaySoulArmAttributeFull = 61,  // soul arm
    PaySoulArmAttributeMore = 62,  // soul arm, sparks, sparks for locked attributes
    PayUnchartedForce = 63,
    PaySlotCoins = 64,  // how many
    PayHeroFate = 65,
    PayMultiPveCard = 66,
    PayGoblinTwice = 67,   // tent, how many times the reward
    PaySoulArmSkill = 68,  // soul arm
    PayTreasure = 69,      // the activity's mark, draws
    PayRecovery = 70,      // activity
    PayFriendDial = 71,    // turns done, how many are possible
    PayNobilityGift = 72,  // gift
    PayLimitedHero = 73,
    PayTriggerGift = 74,       // gift, option
    PayTriggerGiftPopup = 75,  // as PayTriggerGift
    PayTalentFull = 76,        // as PayTalent, though no more receipts fit
    PaySoulArmSkillFull = 77,
    PayRecruitFull = 78,  // 78 to 81: as 47 to 50, though no more receipts fit
    PayRecruitAsItemsFull = 79,
    PayRecruitThreeFull = 80,
    PayRecruitThreeAsItemsFull = 81,
    PayHeroCamp = 82,
    PayLuckyMall = 83,     // price, the activity's mark, goods
    PayHeroInvasion = 84,  // whether it is paid, whether it is for the hard three, price
    PayUpgradeHero = 85,
    PayLottery = 86,  // 86 to 91: ten heroes, as 47 to 50; price, receipts that come with them
    PayLotteryAsItems = 87,
    PayLotteryFull = 88,
    PayLotteryAsItemsFull = 89,
    PayLotteryReceipts = 90,
    PayLotteryReceiptsAsItems = 91,
    PayCampBossInfo = 92,  // buff
    PayCampBossAttempts = 93,
    PayTeamDungeonReward = 94,
    PayGuildHero = 95,  // hero
    PayTrainLost = 96,  // how many batches
    PayTrainLostNow = 97,
    PayOffer = 98,  // used by `askSparks`
};

// What the player pays with.
enum E_PayInfoType {
    PayMoney = 1,    // coins
    PayCrystal = 2,  // dew
    PayCredits = 3,  // sparks
    PayNothing = 4,
    PayHeroChips = 5,       // keepsakes
    PayGuildWealth = 7,     // the guild's pledges
    PayOwnGuildWealth = 8,  // the player's own pledges
    PayItem = 9,            // the item is the action's first value
};

struct PaidArgs {
    std::vector<int64_t> values;
    bool credits = false;  // whether sparks have paid the price or a part of it
    int price = 0;         // in sparks, or in what sparks can't replace, such as keepsakes
    bool ticked = false;   // "don't ask again", where the action has it
    // 0 for a value that wasn't given.
    int64_t operator[](size_t i) const { return i < values.size() ? values[i] : 0; }
    size_t size() const { return values.size(); }
};

// A question with the box "Don't ask again". The box is ticked at first, and later as the player left it.
struct SkippableQuestion {
    bool asks = true, ticked = true;
    void answered(bool dontAskAgain) { asks = !(ticked = dontAskAgain); }
};

// The question of the payment window. Parts that are left empty come from the table of actions.
struct PaidQuestion {
    PaidQuestion() = default;
    PaidQuestion(std::string text, std::string title = {}) : text(std::move(text)), title(std::move(title)) {}
    std::string text, title;
};

// What a feature adds to its action. Only `run` is needed.
struct PaidAction {
    // Returns false if nothing was done and nothing was spent.
    HubAction<PaidArgs, true> run;
    // Replaces the question of the table.
    HubAnswer<PaidArgs, PaidQuestion> question = {};
    // For the box "Don't ask again": shown if this returns a value, and ticked if the value is true. The
    // action finds the player's choice in PaidArgs::ticked, and stores it.
    std::function<std::optional<bool>(const PaidArgs&)> ticked = {};
    // The price as a text, for what is paid with real money.
    std::function<std::string(const PaidArgs&)> price = {};
    // Called when the question opens and when it closes.
    std::function<void(const PaidArgs&)> opened = {}, closed = {};
    // Called instead of showing the paying screen again.
    std::function<void(const PaidArgs&)> back = {};
};

// What most paid actions have in common. A row of the table only names what is different.
struct PaidDetails {
    enum Flags : uint16_t {
        Returns = 1,       // the paying screen is shown again
        Exactly = 2,       // takes no more values than it needs
        CoinsOnly = 4,     // sparks can't replace coins: always asked, with the price in coins
        Limited = 8,       // the second value is how often the player can still pay for this
        OkIsDelayed = 16,  // OK can be tapped after some seconds: the fourth value
        Expires = 32,      // the window closes after some seconds: the first value
    };
    enum Fill : uint8_t {
        Nothing,
        Price,   // the price, then the values
        Values,  // the values, beginning with the one at the index `from`
        Rounds,  // the text and "(1/5)" out of the first two values; the text alone if the second one is 0
    };

    uint16_t flags = 0;
    // Numbers of the question's title and text. With a text alone, the title is "One moment". 0: the
    // feature's `question` sets it, or else the general question is asked.
    struct Words {
        constexpr Words(uint32_t title, uint32_t text) : title(title), text(text) {}
        constexpr Words(uint32_t text = 0) : Words(text ? Texts::OneMoment : 0, text) {}
        uint32_t title, text;
    } words = {};
    Fill fill = Nothing;  // what the text's placeholders get
    uint8_t from = 0;
    uint8_t asksWith = 0;  // with fewer values than this, the general question is asked
};

// A row of the table.
struct PaidKind : PaidDetails {
    constexpr PaidKind(uint8_t action, const char* feature, uint8_t values, PaidDetails details = {})
        : PaidDetails(details), action(action), feature(feature), values(values) {}

    uint8_t action;       // E_PayAlertType
    const char* feature;  // for `PaidActions::missing`
    uint8_t values;       // how many values it needs at least
};

// What can be paid for with items from the bag.
enum E_PayWithItemType {
    PayWithItemBuild = 0,  // kind of building, column, row
};

namespace PaidActions {

void on(int action, PaidAction row);
// Adds an action that only needs `run`.
template <class F>
requires(!std::is_same_v<F, PaidAction>) void on(int action, F run) {
    on(action, PaidAction{.run = std::move(run)});
}

// Asks the player for the price if necessary, then runs the action. If he declines, the calling screen is
// shown again. `PayAlertFrame` implements this.
void ask(E_PayInfoType with, int amount, int action, const std::vector<int64_t>& values,
         FormBase* caller = nullptr);
void askSparks(int price, std::function<void()> paid, FormBase* caller = nullptr);

// Asks the player to pay with items from the bag. `arguments` are the item, how many, and then the values of
// `what`. `PayWithItemFrame` implements this.
void askItems(E_PayWithItemType what, const std::vector<int64_t>& arguments);

// Null for unknown numbers.
const PaidKind* kind(int action);
// Empty if no feature has added it.
const PaidAction& action(int action);
// Whether a feature has added the action, and there are enough values for it.
bool possible(int action, const PaidArgs& args);
// Returns false if nothing was done.
bool run(int action, const PaidArgs& args);

// Returns the actions that no feature has added; tools/unfilled lists them.
std::vector<MissingRow> missing();

}  // namespace PaidActions
