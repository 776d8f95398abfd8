// The screen over every battle on a base: the clock, how much lies in ruins, what there is to be had; below,
// whom the player can still send. It leads him from a look around (30 s) through the battle (180 s) to its
// end. The strips of soldiers, heroes and spells stand in BattleStrips.cpp, their way onto the map in
// BattleLanding.cpp.
#pragma once

#include <map>

#include "Classes/Battle/BattleHub.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class D_ListBox;
class Hero;
class PlayerBase;

enum E_BattleFrame_SelecteType { SelectSoldier = 0, SelectHero = 1, SelectMagic = 2, SelectBossMagic = 3 };

class BattleFrame : public PlayerInfoFrame, public BattleScreen {
public:
    // Modes with a screen of their own add to it.
    explicit BattleFrame(std::string layout = "Battle.xml");
    static BattleFrame* Instance() { return single<BattleFrame>(); }

    void Close(bool animated = false) override;
    E_BattleStatus GetStatus() const override;
    void SetStatus(E_BattleStatus status);
    // Once a second; every frame while it goes fast.
    void Update(float seconds);
    // On the way to a battle: what it will show first is read meanwhile.
    void preload();
    // The attack is off.
    void endBattle();
    void BattleReplayBegin() override;

    // --- What the battle tells
    void SetDamageStar(uint8_t percent, uint8_t stars) override;
    void RequestFinishBattle() override;
    void UpdatePlayerStorage(int type) override;
    void FinishingAttack() override;
    void BattleResult(const MSG_RESP_FINISHBATTLE& result) override;
    void HeroDead(uint32_t hero) override;
    void UpdateRob();
    int damage() const { return m_percent; }  // percent that lie in ruins
    // What was robbed, and what of it found no room at home.
    struct Loot {
        int money = 0, crystal = 0;
    };
    Loot broughtHome() const { return m_broughtHome; }
    Loot leftBehind() const { return m_leftBehind; }

    // --- The strips
    void InitBattleHero(const std::vector<Hero*>& heroes);
    // What was sent, -1 for nobody. The point may be moved.
    int SendSoldier(float& x, float& y);
    bool Deploy(battle::Point& at) override;
    void SendSoldierByFps(uint8_t kind, uint16_t id, battle::Point at) override;
    void MagicPlayBegin(int spell, int level);
    void MagicPlayEnd();
    void _initConsortiaBuff();  // those of the guild have changed

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

    // --- What a mode may do in its own way
    virtual void useHeldBuffs() { _autoUseConsortiaBuff(); }  // the fight begins
    virtual void report(const MSG_RESP_FINISHBATTLE& result);
    virtual void goHome();
    bool hasBegun() const { return m_begun; }

private:
    static bool isReplay();

    void _btnClick(D_Control* control);
    void endClick();
    void _updateReflashCanvas();
    void nextOpponent();
    void _initRightTop();
    void showHonor();
    void showDefeat();
    void showStorage(int type, bool animated);
    void _starStarPlay(D_Control* star);
    void showNextStar();
    PlayerBase& defender() const;

    // --- BattleExtras.cpp
    void _initBossCanvas();
    void _updateBossCanvas();
    void _autoUseConsortiaBuff();
    void _playBossMagic(int spell, int level);
    void _cleanBossMagicPlay();

    // --- BattleStrips.cpp
    struct Choice {
        engine::Weak<D_Canvas> item;
        E_BattleFrame_SelecteType kind = SelectSoldier;
    };
    void findStrips();
    void clearStrips();
    void _initSoldier();
    void _initBattleHero(const std::vector<Hero*>& heroes);
    void _initMagic();
    D_Canvas* addItem(int id, E_BattleFrame_SelecteType kind, const std::string& portrait);
    void showFallen(D_Canvas* item);
    void _fillListBoxSoldier();
    void _autoSelectNext();
    void bringIntoView(int index);
    void SelectItem(D_Canvas* item);
    void clearSelection();
    void _stripClick(D_Control* control);
    static bool isBarred(D_Canvas* item);
    void spend(D_Canvas* item);  // grey, and nobody is chosen
    void spendSpell(D_Canvas* item);
    D_Canvas* heroItem(uint32_t hero) const;
    D_Canvas* spellItem(uint16_t skill) const;  // that casts it
    void coolDown(int group, int except, float seconds, bool runs);
    void _coolDownCallBack(D_Control* timer);
    void InitHeroHp(uint32_t hero, int hp);
    void ModifyHeroHp(uint32_t hero, int maximum, int current);

    // --- BattleLanding.cpp
    void beginFight();
    bool mayLand(engine::Point& at);
    bool sendSoldier(uint16_t kind, engine::Point at);
    bool sendHero(uint32_t id, engine::Point at);
    const Hero* waitingHero(uint32_t id) const;  // null once he has gone
    // Whatever the strips say.
    bool land(uint16_t soldier, engine::Point at);
    bool land(const Hero& hero, engine::Point at);
    bool sendMagic(uint16_t spell, engine::Point at);
    bool sendBossMagic(uint16_t spell);
    void castMagic(uint16_t spell, engine::Point at);  // and it leaves the strip
    void castAgain(uint16_t skill, engine::Point at);
    // Why a hero may not go where only fresh ones may. The league and the World Boss answer it.
    enum { MayGo = 0, EnoughHaveGone = 1, FamilyHasGone = 2 };
    static int whyNot(uint32_t hero);
    bool checkSendHero(uint32_t hero);  // says why he may not
    // Who has been sent since the last time; every ten seconds, or now.
    void CheckBattle(bool force);

    BattleCourse m_course;
    GuardianPanel m_guardian;
    Effects m_announced;
    bool m_begun = false;
    uint8_t m_percent = 0, m_stars = 0;
    float m_time = 0, m_lastReport = 0;  // seconds of battle
    int m_plunderBonus = 0;              // percent, from the guild's buffs
    Loot m_broughtHome, m_leftBehind;

    D_Canvas *m_next = nullptr, *m_damage = nullptr;
    D_Control* m_end = nullptr;
    D_Label* m_damageLabel = nullptr;
    CountingLabel m_defenderMoney, m_defenderCrystal;

    D_ListBox *m_soldierList = nullptr, *m_magicList = nullptr;
    Choice m_choice;
    std::map<uint16_t, int> m_soldiersLeft;
    std::map<uint16_t, uint16_t> m_deployed;  // since the last report
    std::vector<uint32_t> m_heroesLeft;
    std::map<uint16_t, int> m_magicLeft;  // their levels
};
