// What the player can pay for, by number. The table says of every action what is asked, how many values it
// needs and whether the paying screen comes back; its feature adds what happens once the price is settled,
// from its own front door:
//     PaidActions::on(PayRevive, [](uint32_t hero) { RequestReviveHero(hero); });
// The payment window refuses what nobody does, and books nothing as spent when an action answers false.
//
// What costs sparks and needs no words of its own does without a number, and says on the spot what follows:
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

// The values that come with an action stand beside it.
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
    PayFinishWork = 10,      // building
    PayFinishTraining = 11,  // barracks
    PayFinishSoldierUpgrade = 12,
    PayFinishSpellUpgrade = 13,  // whether the player looks at the spell that is refined
    PayHeroPlace = 14,
    PayFillStore = 15,   // 0 coins, 1 dew, and how much; or 2 a basket, the third: which
    PayProtection = 16,  // shield, hours
    PayDungeon = 17,
    PayUpgradeWalls = 18,   // walls
    PayTalent = 19,         // hero
    PayHeroFromChips = 20,  // kind of hero
    PayAttack = 21,         // user, entrance, whether fallen heroes are revived first
    PayAttackNext = 22,
    PayRevive = 23,                 // hero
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
    PayRefreshShop = 37,  // done, of how many, shop
    PayBagCells = 38,
    PaySandTableSnatch = 39,
    PaySandTableStamina = 40,  // how much, how often still
    PayMissingSpells = 41,     // as PaySpells
    PaySandTableChest = 42,    // box
    PaySandTableEvent = 43,    // goods, by position
    PaySandTableBoss = 44,
    PayHeroPromotion = 45,     // hero
    PayCleanHeroSetting = 46,  // stage
    PayRecruit = 47,           // 47 to 50: one or three heroes, for sparks or with the receipts as things
    PayRecruitAsItems = 48,
    PayRecruitThree = 49,
    PayRecruitThreeAsItems = 50,
    PayRecruitFour = 51,
    PayRecruitFive = 52,
    PayGiftBag = 53,           // task
    PayUpgradePet = 54,        // pet
    PayPetEgg = 55,            // nest, type of egg, 1
    PayGuildDomainBuild = 56,  // kind, place, column, row
    PayGuildDomainBuff = 57,   // buff, what is done with it
    PayChampionshipAttempts = 58,
    PayChampionshipEdits = 59,     // list, from 1
    PaySoulArmAttribute = 60,      // soul arm, thanks, sparks for what is locked
    PaySoulArmAttributeFull = 61,  // soul arm
    PaySoulArmAttributeMore = 62,  // soul arm, sparks, and those for what is locked
    PayUnchartedForce = 63,
    PaySlotCoins = 64,  // how many
    PayHeroFate = 65,
    PayMultiPveCard = 66,
    PayGoblinTwice = 67,   // tent, how many times the reward
    PaySoulArmSkill = 68,  // soul arm
    PayTreasure = 69,      // the game's mark, draws
    PayRecovery = 70,      // activity
    PayFriendDial = 71,    // done, of how many
    PayNobilityGift = 72,  // gift
    PayLimitedHero = 73,
    PayTriggerGift = 74,       // gift, option
    PayTriggerGiftPopup = 75,  // likewise
    PayTalentFull = 76,        // as PayTalent, though no more receipts fit
    PaySoulArmSkillFull = 77,
    PayRecruitFull = 78,  // 78 to 81: as 47 to 50, though no more receipts fit
    PayRecruitAsItemsFull = 79,
    PayRecruitThreeFull = 80,
    PayRecruitThreeAsItemsFull = 81,
    PayHeroCamp = 82,
    PayLuckyMall = 83,     // price, the game's mark, goods
    PayHeroInvasion = 84,  // whether it is paid and for the hard three, price
    PayUpgradeHero = 85,
    PayLottery = 86,  // 86 to 91: ten heroes, likewise; price, receipts that come with them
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
    PayOffer = 98,  // whatever askSparks asks about
};

// What is paid with.
enum E_PayInfoType {
    PayMoney = 1,
    PayCrystal = 2,
    PayCredits = 3,
    PayNothing = 4,
    PayHeroChips = 5,
    PayGuildWealth = 7,
    PayOwnGuildWealth = 8,
    PayItem = 9,
};

struct PaidArgs {
    std::vector<int64_t> values;
    bool credits = false;  // they covered the price or a part of it
    int price = 0;
    bool ticked = false;  // "don't ask again", where the action has it
    // 0 for a value that wasn't given.
    int64_t operator[](size_t i) const { return i < values.size() ? values[i] : 0; }
    size_t size() const { return values.size(); }
};

// A question that can be asked for the last time. Its check box begins ticked, and then as it was left.
struct SkippableQuestion {
    bool asks = true, ticked = true;
    void answered(bool dontAskAgain) { asks = !(ticked = dontAskAgain); }
};

// Empty parts: as the table says.
struct PaidQuestion {
    PaidQuestion() = default;
    PaidQuestion(std::string text, std::string title = {}) : text(std::move(text)), title(std::move(title)) {}
    std::string text, title;
};

// What a feature says of its action. Only `run` is needed.
struct PaidAction {
    // False: it came to nothing, and nothing was spent.
    HubAction<PaidArgs, true> run;
    // Where the table's words don't do.
    HubAnswer<PaidArgs, PaidQuestion> question = {};
    // "Don't ask again": shown where this answers, and ticked when it says true. The action finds the
    // player's choice in PaidArgs::ticked and keeps it.
    std::function<std::optional<bool>(const PaidArgs&)> ticked = {};
    // The price in words, for what is paid with real money.
    std::function<std::string(const PaidArgs&)> price = {};
    // Around the question.
    std::function<void(const PaidArgs&)> opened = {}, closed = {};
    // In place of showing the paying screen again.
    std::function<void(const PaidArgs&)> back = {};
};

// What the table says of it.
struct PaidKind {
    enum Flags : uint16_t {
        Returns = 1,       // the paying screen comes back
        Exactly = 2,       // takes no more values than it needs
        CoinsOnly = 4,     // sparks don't help out: always asked, with the price in coins
        Limited = 8,       // the second value says how often it is still possible
        OkIsDelayed = 16,  // the button comes alive after as many seconds as the fourth value says
        Expires = 32,      // the window closes after as many seconds as the first value says
    };
    enum Fill : uint8_t {
        Nothing,
        Price,   // the price, then the values
        Values,  // the values from `first` on
        Rounds,  // the text and "(1/5)" out of the first two values, unless there is only one round
    };

    uint8_t action;
    const char* feature;
    uint8_t values;  // the fewest that it can work with
    uint16_t flags = 0;
    // A text alone is asked under "One moment". 0: what is asked in general.
    struct Words {
        constexpr Words(uint32_t title, uint32_t text) : title(title), text(text) {}
        constexpr Words(uint32_t text = 0) : Words(text ? Texts::OneMoment : 0, text) {}
        uint32_t title, text;
    } words = {};
    Fill fill = Nothing;
    uint8_t first = 0;
    uint8_t asksWith = 0;  // has its own text only with so many values
};

// What things from the bag can pay for.
enum E_PayWithItemType {
    PayWithItemBuild = 0,  // kind of building, column, row
};

namespace PaidActions {

void on(int action, PaidAction row);
// For an action that needs nothing but to be done.
template <class F>
requires(!std::is_same_v<F, PaidAction>) void on(int action, F run) {
    on(action, PaidAction{.run = std::move(run)});
}

// Asks for the price where that is needed, then does it. PayAlertFrame is what the player sees of it; the
// calling screen comes back when he declines.
void ask(E_PayInfoType with, int amount, int action, const std::vector<int64_t>& values,
         FormBase* caller = nullptr);
void askSparks(int price, std::function<void()> paid, FormBase* caller = nullptr);

// The same with things from the bag: which, how many, and then what they are given for. PayWithItemFrame
// asks.
void askItems(E_PayWithItemType what, const std::vector<int64_t>& arguments);

// Null outside the table.
const PaidKind* kind(int action);
// Empty where nobody does it yet.
const PaidAction& action(int action);
// Enough values, and somebody who does it.
bool possible(int action, const PaidArgs& args);
// False when it came to nothing.
bool run(int action, const PaidArgs& args);

std::vector<MissingRow> missing();

}  // namespace PaidActions
