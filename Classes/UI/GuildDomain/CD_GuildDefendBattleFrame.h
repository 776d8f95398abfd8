// The screen of an attack on the guild's hill. The player can only watch: the server has already decided the
// result.
#pragma once

#include <map>
#include <vector>

#include "Classes/Battle/BattleHub.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/BattleCourse.h"

class D_Canvas;
struct MSG_GUILD_HERO_BATTLE_INFO;

class CD_GuildDefendBattleFrame : public BaseFrame, public BattleScreen {
public:
    CD_GuildDefendBattleFrame();
    static CD_GuildDefendBattleFrame* Instance() { return single<CD_GuildDefendBattleFrame>(); }

    void Update(float seconds);  // called once a second, and in each frame while the battle is sped up
    void Close(bool animated = false) override;
    E_BattleStatus GetStatus() const override;
    void RequestFinishBattle() override;
    void HeroDead(uint32_t hero) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    // --- The list of the guild's heroes. `hero`: an id in this battle
    void _initSoldier();  // fills the list, the fallen heroes last
    void fill(D_Canvas* item, const MSG_GUILD_HERO_BATTLE_INFO* hero);  // null: an empty cell
    bool hasFallen(uint32_t hero) const;
    void beginHealth(uint32_t hero, int maximum) { setHealth(hero, maximum, maximum); }
    void setHealth(uint32_t hero, int maximum, int now);
    void showHealth(D_Canvas* item) const;  // shows the health of the hero whose id is the item's tag

    void _showBattleResult();

    BattleCourse m_course;
    struct Health {
        int maximum = 100, now = 100;
    };
    std::map<uint32_t, Health> m_health;  // by hero; while a hero's health is unknown, his bar is full
    std::vector<uint32_t> m_fallen;       // in the order of their deaths
    Effects m_resultEffects;
};
