// The Fog Road: a list of its valleys, each behind a door, and the map of one valley, on which the player
// starts a battle.
#pragma once

#include <map>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Dungeons/ValleyMap.h"

struct T_DungenInfo;
struct T_EctypeStarReward;

enum E_DungenGroupTab { DungeonsNormal = 0, DungeonsElite = 1, DungeonsHard = 2, DungeonsOfGroup = 3 };

class DungenMainFrame : public FormBase {
public:
    DungenMainFrame() : FormBase("DungenMain.xml") {}
    static DungenMainFrame* Instance() { return single<DungenMainFrame>(); }

    void ShowDungeon(E_DungenGroupTab tab);
    void ShowFor(const ScreenTarget& target) override;
    void ShowSubByGroupId(int group);
    // Called after the player has seen his reward.
    void ShowFromGetReward() { ShowFrame(); }
    void ShowFrame() override;
    void Update(float seconds);
    // Hides the button for a video, since there is none any more.
    void ResetTapJoyStatus();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void resetForNewUser();
    void _changeTab(int tab);
    void _showTab(bool valleys);
    void _updateTitle();
    void _updateAttempts();
    const T_DungenGroup* valley() const;

    // --- The doors
    void _initDungenMainList();
    void _updateDungenMainList();
    void showDoor(D_Canvas* door, const T_DungenGroup& valley);
    void takeReward(uint16_t group, D_Control* box);

    // --- One valley
    void _showSubDungen();
    void _selectDungen(uint16_t dungeon);
    void showSweepPrice(const T_DungenInfo& dungeon);
    void _doAttack();
    void setOut(uint16_t dungeon, bool revives);
    void _cleanClick();
    void addAttempts(bool leaves);
    void offerVideo(uint16_t dungeon);

    // --- Gifts for stars
    void _updateSubReward();
    void _showPopUI();
    void _closePopUI();
    void showGift(D_Canvas* row, const T_EctypeStarReward& gift, int index);
    void animateGift(float seconds);

    TabStrip m_tabs;
    ValleyMap m_map;
    D_ListBox *m_doors = nullptr, *m_gifts = nullptr;
    int m_tab = DungeonsNormal;
    uint16_t m_group = 0;
    int64_t m_user = 0;
    std::map<uint16_t, Effects> m_boxes;  // effects on the gifts at the doors, by valley
    Effects m_box;                        // effect on the gift of the open valley
    float m_nextGiftAnimation = 0;
    // While a gift is requested, it is hidden. If the request ends, it is shown again unless the player has
    // got it.
    RequestLock m_takes{[this] {
        if (IsShow() && !m_takes.isTaken())
            m_tab == DungeonsOfGroup ? _updateSubReward() : _updateDungenMainList();
    }};
};
