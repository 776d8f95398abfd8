// Battles that the player watches: championship matches, in which one side may be his own, and recorded
// battles for the guild's territory. Each side enters when the screen calls it.
#pragma once

#include "Classes/Battle/HeroRecords.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/NetCenter/ChampionshipMessages.h"
#include "Classes/Net/NetCenter/TerritoryVideo.h"

// The heroes of one side of a championship match, each on his square of the map.
std::vector<HeroSpec> championshipFighters(const HeroChampionshipUserInfo& user, int map,
                                           E_Game_Camp_State camp, const SceneStage& stage);
// The heroes of one side of a recorded territory battle.
std::vector<HeroSpec> territoryFighters(const TerritoryBattleVideoEx& video, E_Game_Camp_State camp,
                                        const SceneStage& stage,
                                        const TerritoryBattleVideoHeroAddAttr* skins = nullptr);

class BattleWatchPlayer : public PlayerBase {
public:
    BattleWatchPlayer() : PlayerBase(OwnerKind::Watch) {}

    void ResetAll() override;
    // While the player watches a battle, returns 1 for `CampAttacker` and all smaller numbers, even if that
    // side has entered; otherwise 0. Screens let one side after the other enter, until they get 0.
    int GetWaitingEnterHeroCount(int camp) const;
    bool IsLeftAttack() const;  // whether the player is the match's first user, whose heroes defend
    std::vector<const Hero*> heroes(E_Game_Camp_State camp) const;
    int32_t power(E_Game_Camp_State camp) const { return m_lines[camp].power; }

    // --- Championship. The first user's heroes defend.
    const HeroChampionshipUserInfo& championshipUser(E_Game_Camp_State camp) const {
        return camp == CampAttacker ? m_matching.second : m_matching.first;
    }
    void StartChampionshipBattle(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING& message);
    void DoChampionshipHeroEnter(E_Game_Camp_State camp);

    // --- Territory. `fullReset` is false for later videos of the same fort, which keep the map.
    void StartTerritoryWatch(const TerritoryBattleVideoEx& video,
                             const TerritoryBattleVideoHeroAddAttr* skins, bool fullReset);
    void DoTerritoryHeroEnter(E_Game_Camp_State camp);

private:
    // The heroes of one side. `owner`: their owner in the battle, which is the player's id or -1.
    struct Line {
        std::vector<Hero*> heroes;
        int64_t owner = -1;
        int32_t power = 0;
    };
    // A battle begins on an empty map. Then the mode adds both lines, and each enters when the screen calls
    // it.
    void begin(uint32_t seed, int map);
    void addLine(E_Game_Camp_State camp, int64_t owner, const std::vector<HeroSpec>& heroes);
    void enter(E_Game_Camp_State camp);
    void forgetHeroes();

    Line m_lines[2];  // by camp
    MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING m_matching{};
    std::vector<TerritoryBattleVideoEx::Wounded> m_wounded;  // heroes who begin with less than their full HP
    int m_woundedSide = TerritoryBattleVideoEx::NoSide;      // the side of the heroes in `m_wounded`
};

BattleWatchPlayer* GetBattleWatchPlayer();
