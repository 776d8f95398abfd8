// The window of one valley: its hero families on a picture and in a list, its story in three chapters, and a
// chest for each chapter.
#pragma once

#include <vector>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PagedText.h"

class D_ListBox;
struct T_HeroFateMapInfo;

class HeroFateHomeFrame : public BaseFrame {
public:
    HeroFateHomeFrame();
    static HeroFateHomeFrame* Instance() { return single<HeroFateHomeFrame>(); }

    void Show(uint8_t map);
    void ShowFor(const ScreenTarget& target) override;
    void Close(bool animated = false) override;
    void RespHeroFateUpdate();
    void RespHeroFateMapReward();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_HeroFateHomeFrameTab { MainTab = 0, ViewTab = 1, StoryTab = 2 };
    static constexpr int Chapters = 3;

    using BaseFrame::Show;
    const T_HeroFateMapInfo* row() const;
    // Of how many of the valley's families the player must have had a hero to read the chapter; -1 if there
    // is no such chapter.
    int needs(int chapter) const;
    int met() const;
    bool isTaken(int chapter) const;

    void _initMap();
    void _changeTab(E_HeroFateHomeFrameTab tab);
    void _updateMap();
    void _updateInfo();
    void _updateHeroFateList();
    void _updateStory();
    void _updateFateReward();
    void openStory();
    void turnChapter(int step);
    void chestClick(int chapter);
    void turnMap(int step);
    static void _changeHero(uint16_t mark);

    uint8_t m_map = 0;
    E_HeroFateHomeFrameTab m_tab = MainTab;
    int m_chapter = 0;
    struct Valley {
        D_Canvas* canvas = nullptr;
        int map = 0;
    };
    std::vector<Valley> m_valleys;
    D_ListBox* m_heroes = nullptr;
    PagedText m_text;
    Effects m_mapEffects, m_chestEffects, m_scrollEffects, m_logo;
};
