// The main player's life, to which every feature adds its part: emptied before a login, filled by the role
// snapshot, advanced once a second, refreshed every day. The steps run in the order in which they stand here.
#pragma once

#include <cstdint>
#include <functional>

struct MSG_RESP_ROLEINFO;

namespace PlayerHub {

// What a login starts without.
enum class Clear {
    Racing,
    Flame,
    CashReward,
    Mail,
    Achievements,
    BattleSet,
    DefensiveBattle,
    HeroBattle,
    Tips,
    AppPromotion,
    ExtendedActivity,
    ItemBag,
    HeroTeams,
    Territory,
    WorldBoss,
    Pets,
    GuildDomain,
    WishingWell,
    Championship,
    SignIn,
    HeroFate,
    Npcs,
    Friends,
    Power,
    Resources,
    Festivals,
    Camp,
    LocalData,
    TeamDefend,
    GiftTasks,
    GuildBattle,
    HeroSkills,
    CashShop,
    ResourcePopup,
    LimitedPacks,
    GuildShop,
    SoulArms,
    TalentRefresh,
    Recruit,
    HolidayGift,
    Settings,
    SandTable,
    Uncharted,
    Contacts,
    Invitations,
    SceneSkins,
    Notices,
    ScrollingNotices,
    Dungeons,
    Count
};

// Once a second, with the seconds that have passed.
enum class Tick {
    Buildings,
    Soldiers,
    PropRoom,
    Racing,
    Chat,
    Notices,
    Flame,
    GiftTasks,
    SceneSkins,
    OnlineAward,
    MainScreen,
    Dungeon,
    CampDungeon,
    Guild,
    DefensiveBattle,
    HeroBattle,
    TeamDungeon,
    TeamDefend,
    Mail,
    GuildBoss,
    RewardTask,
    ItemBag,
    TeamDungeonReport,
    TeamDungeonInvite,
    SpeedUp,
    BestOfThree,
    Heroes,
    GiftBag,
    GuildBattle,
    Territory,
    WorldBoss,
    Pets,
    GuildDomain,
    WishingWell,
    Championship,
    SoulArms,
    Uncharted,
    SignIn,
    Festivals,
    Npcs,
    Camp,
    Rebates,
    Recruit,
    SevenDays,
    HeroSkins,
    AutoGather,
    LimitedPacks,
    TalentRefresh,
    CollectBubbles,
    Count
};

enum class Daily {
    ItemBag,
    SandTable,
    BestOfThree,
    Pets,
    WishingWell,
    Championship,
    SevenDays,
    SignIn,
    GuildCheckIn,
    Npcs,
    Friends,
    Camp,
    GuildShop,
    Guild,
    Count
};

// Fields of the player's own snapshot.
enum class Snapshot {
    Mail,
    CashReward,
    TeamDefend,
    HeroPreference,
    Presentation,
    HomeLayout,
    ItemBag,
    TalentRefresh,
    Nobility,
    Resources,
    Camp,
    HeroInvasion,
    Guild,
    Hallows,
    Chat,
    Count
};

void on(Clear step, std::function<void()> clear);
void on(Tick step, std::function<void(float)> update);
void on(Daily step, std::function<void()> refresh);
void on(Snapshot step, std::function<void(const MSG_RESP_ROLEINFO&)> fill);
// Screens that show a value of the player: an E_UpdatePlayerType.
void onValue(std::function<void(int)> refresh);
// Screens with moving countdowns: once a second, every frame in fast battles.
void onRefreshUI(std::function<void(float)> update);

// The player's side.
void clear(int64_t user);
// While clear runs: whether somebody else signs in, not the same player again after a cut link.
bool isNewUser();
void tick(float seconds);
void daily();
void fill(const MSG_RESP_ROLEINFO& role);
void valueChanged(int type);
void refreshUI(float seconds);

}  // namespace PlayerHub
