// The battle power from which features of the game are open, and the gift packages of the ranks.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

struct T_GameFeature;
struct T_NobilityGiftPackage;
struct MSG_RESP_BUYNOBILITYGIFT;

enum GameFeatureType {
    FeatureRacing = 1,
    FeatureDefensiveBattle = 2,  // defence nights
    FeatureHeroFate = 3,
    FeatureTeamDungeon = 4,
    FeatureHeroBattle = 5,  // battles against invading heroes
    FeatureWorldBoss = 6,
    FeatureLeague = 7,
    FeatureMultiPve = 8,  // co-op battles
    FeatureGoblin = 9,    // pedlars
    FeatureChampionship = 10,
    FeatureCampDungeon = 11,
    FeatureBestOfThree = 12,
    FeatureSandTable = 13,
};

class Player_Power {
public:
    static Player_Power* Instance();

    // A feature without a threshold is open.
    bool IsFeatureOpen(GameFeatureType feature) const;
    // Also tells the player if his battle power is too low.
    bool CheckFeatureOpen(GameFeatureType feature) const;
    // The feature's threshold: the battle power from which it is open.
    static int32_t GetFeatureOpenBattlePower(GameFeatureType feature);

    // The features that are listed with a rank, and the package that can be bought with it. Null if there are
    // none.
    const std::vector<T_GameFeature>* GetGameFeatures(int rank) const;
    const T_NobilityGiftPackage* GetNobilityGift(int rank) const;
    bool IsNobilityGiftPurchased(int rank) const;
    void SetNobilityGiftFlag(uint64_t bought) { m_bought = bought; }
    void Server_RespBuyNobilityGift(const MSG_RESP_BUYNOBILITYGIFT& message);
    void Clear() { m_bought = 0; }

private:
    uint64_t m_bought = 0;  // the packages that were bought: bit `rank + 1`
};
