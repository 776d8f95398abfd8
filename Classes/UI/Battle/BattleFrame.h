// The screen over battles on bases: the clock, the damage, and what can be won; below, what the player can
// still send. The battle lasts up to 180 s, after up to 30 s to look around.
//
//     BattleFrame.cpp     the course of the battle, and the defender's resources
//     BattleArmy.cpp      what the player can send
//     BattleLanding.cpp   brings it onto the map
//     BattleExtras.cpp    bosses, the guild's buffs, and spells that modes give
#pragma once

#include <map>

#include "Classes/Battle/BattleHub.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/BattleStrips.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class Hero;
class PlayerBase;
struct BattleLook;

class BattleFrame : public PlayerInfoFrame, public BattleScreen {
public:
    // For modes whose own screen extends this one.
    explicit BattleFrame(std::string layout = "Battle.xml");
    static BattleFrame* Instance() { return single<BattleFrame>(); }

    void Close(bool animated = false) override;
    E_BattleStatus GetStatus() const override;
    void SetStatus(E_BattleStatus status);
    // Called once a second, and in every frame while the battle is speeded up. `seconds` is the time since
    // the last call.
    void Update(float seconds);
    // Preloads what the battle shows first.
    void preload();
    // Closes the screen without a report, to look for another opponent.
    void endBattle();

    // --- Called by the battle, see `BattleScreen`
    void BattleReplayBegin() override;
    void SetDamageStar(uint8_t percent, uint8_t stars) override;
    void RequestFinishBattle() override;
    void UpdatePlayerStorage(int type) override;
    void FinishingAttack() override;
    void BattleResult(const MSG_RESP_FINISHBATTLE& result) override;
    void HeroDead(uint32_t hero) override;

    // --- Damage and loot
    int damage() const { return m_percent; }  // percent of the town that is destroyed
    // Moves what was robbed since the last call from the defender to the player, and reports it to the
    // server.
    void UpdateRob();
    // What was robbed: as much as fitted into the player's stores, and the rest, which is lost.
    struct Loot {
        int money = 0, crystal = 0;
    };
    Loot broughtHome() const { return m_broughtHome; }
    Loot leftBehind() const { return m_leftBehind; }

    // --- The strips of units and spells
    // Shows these heroes in place of the player's own units.
    void InitBattleHero(const std::vector<Hero*>& heroes);
    // Sends the chosen unit or spell to a point; `x` and `y` keep their values. Returns what was sent, as an
    // `E_BattleFrame_SelecteType`; -1: nothing.
    int SendSoldier(float& x, float& y);
    bool Deploy(battle::Point& at) override;
    void SendSoldierByFps(uint8_t kind, uint16_t id, battle::Point at) override;
    // Called when a spell begins to work: the others of its group have to wait.
    void MagicPlayBegin(int spell, int level);
    void MagicPlayEnd();        // called when no spell works any more: the attack may be over
    void _initConsortiaBuff();  // shows the guild's buffs; also called when they have changed

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

    // --- What modes can override
    virtual void useHeldBuffs() { _autoUseConsortiaBuff(); }   // called when the fight begins
    virtual void report(const MSG_RESP_FINISHBATTLE& result);  // opens the report
    virtual void goHome();                                     // leaves a battle that gets no report
    bool hasBegun() const { return m_begun; }                  // false while the player looks around

private:
    static bool isReplay();
    static const BattleLook& look();  // what the screen shows in the current mode

    void requestResult(int phaseBefore, float secondsLeft);
    void _btnClick(D_Control* control);
    void endClick();
    void _updateReflashCanvas();  // updates the button that searches for another opponent
    void nextOpponent();
    PlayerBase& defender() const;

    // The defender's name, and what can be won or lost
    void _initRightTop();
    void showHonor();                           // shows the ribbons that a victory brings
    void showDefeat();                          // shows the ribbons that a defeat costs
    void showStorage(int type, bool animated);  // `type`: `StorageMoneyChanged` or `StorageCrystalChanged`

    void _starStarPlay(D_Control* star);  // shows a star that was won
    void showNextStar();

    // --- BattleExtras.cpp
    void _initBossCanvas();
    void _updateBossCanvas();
    void _autoUseConsortiaBuff();               // uses the guild's buffs that the player has
    void _playBossMagic(int spell, int level);  // announces a spell that the mode gives
    void _cleanBossMagicPlay();                 // removes the announcement

    // --- BattleArmy.cpp
    void clearArmy();
    void _initSoldier();  // adds the player's heroes and soldiers to the strips
    void _initBattleHero(const std::vector<Hero*>& heroes);
    void _initMagic();
    void InitHeroHp(uint32_t hero, int hp);  // called when a hero gets his health bar on the map
    void ModifyHeroHp(uint32_t hero, int maximum, int current);

    // --- BattleLanding.cpp
    void beginFight();
    // Whether units may land at a point. If not, the map shows where none may. A point beside the field is
    // moved to the nearest cell.
    bool checkLanding(engine::Point& at);
    bool sendSoldier(uint16_t kind, engine::Point at);
    bool sendHero(uint32_t id, engine::Point at);
    const Hero* waitingHero(uint32_t id) const;  // null once the hero was sent
    // Puts a unit on the map, even if the strips don't offer it.
    bool land(uint16_t soldier, engine::Point at);
    bool land(const Hero& hero, engine::Point at);
    bool sendMagic(uint16_t spell, engine::Point at);  // casts one of the player's own spells
    bool sendBossMagic(uint16_t spell);                // casts a spell that the mode gives
    void castMagic(uint16_t spell, engine::Point at);  // casts a spell of either kind, and marks it as used
    void castAgain(uint16_t skill, engine::Point at);  // repeats a recorded spell
    // Reports to the server which soldiers were sent since the last report: every ten seconds, or at once if
    // `force` is set.
    void CheckBattle(bool force);

    BattleCourse m_course;
    GuardianPanel m_guardian;
    Effects m_announcement;  // of a spell that the mode gives
    bool m_begun = false;
    uint8_t m_percent = 0, m_stars = 0;
    float m_time = 0, m_lastReport = 0;  // seconds of battle, including the time to look around
    int m_plunderBonus = 0;              // more loot from the guild's buffs, in percent
    Loot m_broughtHome, m_leftBehind;

    D_Canvas* m_next = nullptr;    // the button that searches for another opponent
    D_Control* m_end = nullptr;    // the button that ends the battle
    D_Canvas* m_damage = nullptr;  // the panel with the stars
    D_Label* m_damageLabel = nullptr;
    // What can be robbed; in the league, the ribbons and points that a victory brings.
    CountingLabel m_defenderMoney, m_defenderCrystal;

    engine::Ptr<BattleStrips> m_strips = engine::Ptr<BattleStrips>::adopt(new BattleStrips);
    // What the player can still send.
    std::map<uint16_t, int> m_soldiersLeft;  // their number, by kind
    std::vector<uint32_t> m_heroesLeft;      // their ids
    std::map<uint16_t, int> m_magicLeft;     // the spells' levels, by spell

    std::map<uint16_t, uint16_t> m_deployed;  // soldiers sent since the last report, by kind
};
