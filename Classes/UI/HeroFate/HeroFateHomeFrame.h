// The window of one valley: its hero families on a picture and in a list, its story in three chapters, and a
// chest for each chapter.
#pragma once

#include <vector>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PagedText.h"

class D_ListBox;
struct T_HeroFateMapInfo;
struct T_HFMapChapterInfo;

class HeroFateHomeFrame : public BaseFrame {
public:
    HeroFateHomeFrame();
    static HeroFateHomeFrame* Instance() { return single<HeroFateHomeFrame>(); }

    void Show(uint8_t map);                             // `map`: the valley's number; 0: the first
    void ShowFor(const ScreenTarget& target) override;  // `target.id` is the valley's number
    void Close(bool animated = false) override;
    void onBackKey() override;
    void RespHeroFateUpdate();     // called when a fate has changed: returns to `MainTab`
    void RespHeroFateMapReward();  // called when the prize in a chest was taken

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_HeroFateHomeFrameTab {
        MainTab = 0,
        ViewTab = 1,  // shows only the picture, without anything over it
        StoryTab = 2
    };
    static constexpr int Chapters = 3;  // chapters in the layout; a valley can have fewer

    using BaseFrame::Show;
    const T_HeroFateMapInfo* row() const;  // the table's row for the valley
    // Chapters are counted from 0. They open when the player has had heroes of enough families of the valley.
    const T_HFMapChapterInfo* chapter(int index) const;  // null: the valley has no such chapter
    bool isOpen(int index) const;
    bool isTaken(int index) const;  // whether the prize in the chapter's chest was taken
    bool isReady(int index) const;  // whether the prize can be taken now

    void _initMap();  // shows the valley's picture
    void _changeTab(E_HeroFateHomeFrameTab tab);
    void _updateMap();   // shows the families on it, grey until the player has met them
    void _updateInfo();  // shows the valley's name and points, and a scroll for each chapter
    void _updateHeroFateList();
    void _updateStory();
    void _updateFateReward();  // shows the chests
    void openStory();
    void turnChapter(int step);
    void chestClick(int index);
    void turnMap(int step);                  // shows the next (1) or previous (-1) open valley
    static void _changeHero(uint16_t mark);  // opens the fate of a family

    uint8_t m_map = 0;  // the valley that is shown
    E_HeroFateHomeFrameTab m_tab = MainTab;
    int m_chapter = 0;  // the chapter that is shown
    struct Valley {
        D_Canvas* canvas = nullptr;  // has a picture of each family, with the family's number as its tag
        int map = 0;
    };
    std::vector<Valley> m_valleys;
    D_ListBox* m_heroes = nullptr;
    PagedText m_text;  // the story
    Effects m_mapEffects, m_chestEffects, m_scrollEffects, m_logo;
};
