// Battles that the player watches: championship matches, in which one side may be his own, and recorded
// battles for the guild's territory. Each side enters when the screen calls it.
#pragma once

#include "Classes/Battle/HeroRecords.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/NetCenter/ChampionshipMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"

// The heroes of one side of a championship match, each on his square of the map.
std::vector<HeroSpec> championshipFighters(const HeroChampionshipUserInfo& user, int map, int mapSide,
                                           const SceneStage& stage);
// The heroes of one side of a recorded territory battle.
std::vector<HeroSpec> territoryFighters(const TerritoryBattleVideoEx& video, bool attack,
                                        const SceneStage& stage,
                                        const TerritoryBattleVideoHeroAddAttr* skins = nullptr);

class BattleWatchPlayer : public PlayerBase {
public:
    enum Side { Right = 0, Left = 1 };

    BattleWatchPlayer() : PlayerBase(OwnerKind::Watch) {}

    void ResetAll() override;
    // Whether heroes of that side wait to enter.
    int GetWaitingEnterHeroCount(int side) const;
    bool IsLeftAttack() const;
    std::vector<const Hero*> heroes(int side) const;

    // --- Championship. The first user's heroes stand at the right.
    const HeroChampionshipUserInfo& championshipUser(int side) const {
        return side == Left ? m_matching.second : m_matching.first;
    }
    void StartChampionshipBattle(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING& message);
    void DoChampionshipHeroEnter(int side);

    // --- Territory. `fullReset` is false for later videos of the same fort, which keep the map.
    void StartTerritoryWatch(const TerritoryBattleVideoEx& video,
                             const TerritoryBattleVideoHeroAddAttr* skins, bool fullReset);
    void DoTerritoryHeroEnter(int side);
    int32_t leftPower = 0, rightPower = 0;

private:
    using Heroes = std::vector<Hero*>;
    void enter(const Heroes& heroes, E_Game_Camp_State camp, int64_t owner);
    void prepare(uint32_t seed, int map);
    void forgetHeroes();

    Heroes m_left, m_right;
    MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING m_matching{};
    std::vector<TerritoryBattleVideoEx::Wounded> m_wounded;
    int m_woundedSide = 0;
};

BattleWatchPlayer* GetBattleWatchPlayer();
