// The screen of a race on the Contest Green: the player places his heroes, watches the race and gets its
// result. It also shows replays, and lets him place his defence.
#pragma once

#include <map>
#include <set>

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

class ArenaFrame : public BaseFrame, public ArenaScreen {
public:
    enum E_ARANA_STATUS {
        DefenceIsPlaced = 1,
        AttackIsPlaced = 2,
        Fights = 3,
        Over = 4,
        Replays = 5,
    };
    static constexpr size_t Most = 6;  // heroes whom the player can place

    ArenaFrame();
    static ArenaFrame* Instance() { return single<ArenaFrame>(); }

    void StartFight() { begin(); }  // the answer to `AskStartFight`

    void Show(E_ARANA_STATUS status);
    void Close(bool animated = false) override;
    int status() const { return IsShow() ? m_course.phase() : 0; }

    void RespRacingBegin();
    // Places the chosen hero where the player has touched the map.
    void SendHero(engine::Point at, const CellTypeInfo* square);
    void CheckFormation();  // saves the defence
    void goHome();
    // `honor` isn't used.
    void BattleEnd(int32_t honor, bool won, bool ownAttack);
    // Called when the player has won an item for a festival in a battle. After a race, shows the item with
    // the result.
    void RespFestivalBattleItem();
    void Update(float seconds);  // once a second, in accelerated battles in each frame

    // --- ArenaScreen
    void InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) override;
    void SetArenaProgress(E_Game_Camp_State camp, int32_t hp) override;
    void ArenaBattleEnd(int32_t honor, bool won) override { BattleEnd(honor, won, true); }
    void SetSendHeroInfo(E_Game_Camp_State camp, uint16_t kind, int level) override;
    int32_t opponentPower() const override;

protected:
    void _initUI() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    struct Placed {
        int cell;
        Hero* figure;
    };
    using Levels = std::map<uint16_t, int>;  // levels by kind of hero

    static ArenaScene* ground();
    bool isFriend() const;
    E_Game_Camp_State camp() const;  // the side for which the player places heroes
    void fillBar();
    void placeSaved(const std::vector<const Hero*>& heroes);  // on the squares that were saved for them
    int savedCell(const Hero& hero) const;                    // -1: none
    void tapHero(uint32_t hero);
    void mark(uint32_t hero);
    void greyOut(uint32_t hero);
    D_Canvas* item(uint32_t hero) const;
    bool place(uint32_t hero, const CellTypeInfo& square, const engine::Point* at = nullptr);
    engine::Point freeSpot(const CellTypeInfo& square) const;
    void takeBack(uint32_t hero);
    void takeAllBack();
    void placed();  // shows the guardian of the placed heroes

    void showControls(E_ARANA_STATUS status);
    void showSides();
    void begin();
    void fight();
    void placeEnemies();
    void savePlaces();
    bool isUnsaved() const;  // whether the defence on the map isn't the saved one
    void leave();

    void tellFriend();
    void showResult(bool won, E_Game_Camp_State ownCamp);
    std::set<uint16_t> standing(E_Game_Camp_State camp) const;

    BattleCourse m_course;
    FightCamera m_camera;
    GuardianPanel m_placedGuardian, m_guardian;
    NewRacingEnemyInfo m_enemy;
    bool m_replays = false,  // a replay is shown
        m_practice = false;  // the guide's race, which the server doesn't count
    RequestLock m_begins;
    std::map<uint32_t, Placed> m_placed;  // the player's heroes on the map, by their ids
    uint32_t m_chosen = 0;                // the hero who is placed next; 0: none
    Levels m_own, m_theirs;               // the heroes who have taken part, for the result
    D_ListBox* m_bar = nullptr;
    float m_barY = -1;  // the bar's position in the layout; -1: not read yet
    LayoutPosition m_restAt;
    Effects m_shine;
};
