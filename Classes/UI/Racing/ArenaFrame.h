// The screen of a race on the Contest Green: the player places his heroes, watches the race and gets its
// result. It also shows replays, and lets him place his defence.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "Classes/Battle/FightCamera.h"
#include "Classes/Battle/SceneArenaInterface.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class ArenaScene;
class D_Canvas;
class D_ListBox;
struct CellTypeInfo;
struct T_NobilityInfo;

class ArenaFrame : public BaseFrame, public ArenaScreen {
public:
    enum E_ARANA_STATUS {
        DefenceIsPlaced = 1,  // the player places the heroes who defend his place in the ranking
        AttackIsPlaced = 2,   // the player places the heroes who race against an opponent
        Fights = 3,
        Over = 4,  // the result of a race or of its replay is shown
        Replays = 5,
    };

    ArenaFrame();
    static ArenaFrame* Instance() { return single<ArenaFrame>(); }

    void Show(E_ARANA_STATUS status);  // `status`: `DefenceIsPlaced`, `AttackIsPlaced` or `Replays`
    void Close(bool animated = false) override;
    int status() const { return IsShow() ? m_course.phase() : 0; }  // an `E_ARANA_STATUS`; 0: closed

    // --- Placing heroes, in ArenaLineup.cpp
    // Returns a numbered square on the side of this camp. Null if there is none, or if another map is open.
    static const CellTypeInfo* squareOf(E_Game_Camp_State camp, int number);
    // Places the chosen hero where the player has touched the map. `square`: the square that was touched, or
    // null.
    void SendHero(engine::Point at, const CellTypeInfo* square);
    void CheckFormation();  // saves the defence

    // --- The race
    // Begins the race with the placed heroes. If the race counts for the ranking, only requests it from the
    // server, whose answer calls `RespRacingBegin`.
    void StartFight();
    void RespRacingBegin();
    void Update(float seconds);  // once a second, in accelerated battles in each frame

    // --- Its result, in ArenaResult.cpp
    // Shows the result of a race or of its replay. `ownCamp`: the player's side.
    void BattleEnd(bool won, E_Game_Camp_State ownCamp);
    // Called when the player has won an item for a festival in a battle. After a race, shows the item with
    // the result.
    void RespFestivalBattleItem();
    // Returns to the town and, unless the race was against a friend, to the window of races.
    void goHome();

    // --- ArenaScreen. The bars at the top show the HP of each side's building
    void InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) override;
    void SetArenaProgress(E_Game_Camp_State camp, int32_t hp) override;
    void ArenaBattleEnd(int32_t /*honor*/, bool won) override { BattleEnd(won, CampAttacker); }
    void SetSendHeroInfo(E_Game_Camp_State camp, uint16_t kind, int level) override;
    int32_t opponentPower() const override;

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    struct Placed {
        int cell;  // the number of the hero's square
        Hero* figure;
    };
    using Levels = std::map<uint16_t, int>;  // levels by kind of hero

    static ArenaScene* green();  // the map; null while another one is open
    bool isFriend() const;       // whether the race is against a friend, and doesn't count

    void showControls(E_ARANA_STATUS status);
    void showSides();
    void showSide(E_Game_Camp_State camp, const std::string& name, const T_NobilityInfo* title);
    void fight();
    void placeEnemies();
    void savePlaces();  // saves the line-up, so that the next race begins with it

    // --- ArenaLineup.cpp. Heroes are named by their ids.
    E_Game_Camp_State camp() const;  // the side for which the player places heroes
    void fillBar();
    void placeSaved(const std::vector<const Hero*>& heroes);  // on the squares that were saved for them
    int savedCell(const Hero& hero) const;                    // -1: none
    void tapHero(uint32_t hero);
    void choose(uint32_t hero);              // chooses the hero who is placed next, or `Nobody`
    void greyIfPlaced(uint32_t hero);        // greys a placed hero in the bar
    D_Canvas* barItem(uint32_t hero) const;  // null: the hero isn't in the bar
    // Without `at`, the hero is placed anywhere on the square. Returns false if he can't be placed.
    bool place(uint32_t hero, const CellTypeInfo& square, const engine::Point* at = nullptr);
    engine::Point freeSpot(const CellTypeInfo& square) const;
    void takeBack(uint32_t hero);
    void takeAllBack();
    void lineupChanged();  // the player has placed or taken back heroes
    void showPlacedGuardian();
    bool isUnsaved() const;  // whether the defence on the map isn't the saved one

    // --- ArenaResult.cpp
    void showGains(bool won);
    void showResult(bool won, E_Game_Camp_State ownCamp);
    std::set<uint16_t> standing(E_Game_Camp_State camp) const;  // the kinds of heroes who are still alive
    void tellFriend();  // tells the friend that the player has raced against him
    void leave();       // the player has tapped a button to leave

    BattleCourse m_course;
    FightCamera m_camera;
    GuardianPanel m_placedGuardian, m_guardian;  // while heroes are placed, and while they fight
    NewRacingEnemyInfo m_enemy;  // the player's opponent; empty in replays, and while he places his defence
    bool m_replays = false,      // a replay or its result is shown
        m_practice = false;      // the guide's race, of which the server doesn't know
    RequestLock m_begins;        // taken from `StartFight` until the screen opens again
    std::map<uint32_t, Placed> m_placed;  // the player's heroes on the map, by their ids
    static constexpr uint32_t Nobody = 0;
    uint32_t m_chosen = Nobody;   // the hero who is placed next
    Levels m_own, m_theirs;       // the heroes who have taken part, for the result
    D_ListBox* m_bar = nullptr;   // the heroes whom the player can place
    float m_barY = 0;             // the bar's position in the layout
    LayoutPosition m_besideSave;  // position of the button "Clear all" in the layout
    Effects m_shine;              // light around the result
};
