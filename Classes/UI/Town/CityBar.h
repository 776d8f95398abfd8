// The row of buttons for the building that is chosen on the home hill.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <vector>

#include "Classes/UI/Base/Effects.h"
#include "engine/base/Ref.h"

class Building;
class D_Canvas;
class D_Control;
class GameFrame;

enum E_BtnFuncType {
    BtnInfo = 1,
    BtnUpgrade = 2,
    BtnSpeed = 3,
    BtnSpeedItem = 4,
    BtnDelete = 5,
    BtnCancel = 6,
    BtnFunction = 7,  // what the building is for
    BtnEvolution = 8,
    BtnSelectRow = 9,
    BtnRotateRow = 10,
    BtnCollect = 11,
    BtnHeroRevive = 12,
    BtnHeroIn = 13,
    BtnGuild = 14,
    BtnGuildDomain = 15,
    BtnGuildActivity = 16,
    BtnHeroBook = 17,
    BtnLeague = 18,
    BtnItemShop = 19,
    BtnHeroPosy = 20,
    BtnMagicSupply = 21,
    BtnBest3 = 22,
    BtnHallow = 23,
    BtnHeroTotemIn = 24,
    BtnGuildPetHelp = 25,
    BtnPetOpenEgg = 27,
    BtnPetNewEgg = 28,
    BtnChampionship = 29,
    BtnMoney = 30,
    BtnAchievements = 31,
    BtnSoulArmsDevour = 32,
    BtnSoulArmsHall = 33,
    BtnHeroHotKey = 34,
    BtnRunes = 35,
    BtnHeroCamp = 36,
    BtnCampMap = 37,
    BtnCampDungeon = 38,
    BtnBarracksAll = 39,
};

class CityBar {
public:
    explicit CityBar(GameFrame& frame) : m_frame(frame) {}
    void init();
    void setText();

    void show(Building* building, bool animated);
    void hide(bool animated);
    bool isShown() const;
    const std::vector<int>& shown() const { return m_shown; }  // kinds, from the left
    // Which buttons glow: finishing the work, until the player knows it.
    void SetBtnFuncEffect(int kind, bool on);
    void click(int kind);

private:
    struct Upgrade {
        int kind = 1, amount = 0, remainder = 0;
        std::vector<int64_t> walls;
    };
    std::vector<int> choose(Building& building);
    void chooseWork(Building& building, std::vector<int>& kinds);
    void chooseFunctions(const Building& building, std::vector<int>& kinds);
    void fillFunction(int subType);
    void fillPrice(int button, int credits);
    Upgrade rowUpgrade() const;
    bool wholeRow() const;  // a line of walls is selected
    void makeRoom();
    void layOut(bool animated);
    void alignCaptions();
    void glow();
    std::vector<D_Control*> controls(const std::vector<int>& kinds) const;
    void askDelete(const Building& building);

    GameFrame& m_frame;
    D_Canvas* m_canvas = nullptr;
    std::map<int, D_Control*> m_buttons;
    std::set<int> m_glowing;  // kinds
    Effects m_glow;
    float m_captionSize = 0;  // as the layout has it
    std::vector<int> m_shown;
};
