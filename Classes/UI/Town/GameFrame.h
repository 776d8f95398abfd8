// The main city's display, over the home hill: what the player has, the ways into the game, and the buttons
// of the building that is chosen (CityBar). Its counters and notices stand in CityNotices.cpp.
#pragma once

#include <deque>

#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Town/CityBar.h"

class GameFrame : public PlayerInfoFrame, public HeadUpDisplay {
public:
    GameFrame();
    static GameFrame* Instance();
    int GetFrameRecoverOrder() const override { return 0; }

    void Show() override;
    void ShowFrame() override;
    void Close(bool animated = false) override;
    void ShowCompleted();  // nothing covers the city any more
    void ShowAll();        // and hide all: a mode covers the city
    void HideAll();
    void ResetControl() override;  // folds everything
    void UnExpandAll();
    void ResetAll();  // for a new login
    void ShowAttack() { attackMenu(); }
    void HiddienMoreBtn();
    // A menu or a house's buttons: whoever has opened them is on his way somewhere.
    bool isMenuOpen() const;
    bool foldMenus();  // false: there was none
    // Playing together: in the attack menu while the server has it open, which its feature says by setIconState.
    void ReflashMultiPveBtnState();
    void ShowControl(const std::string& path, bool visible);

    void UpdatePlayerInfoData(int updateType, bool animated) override;  // E_UpdatePlayerType
    void SetPlayerName(const std::string& name);
    void SetShopNum(int count);
    void ShowEditButton(bool enabled);
    void SetLumoxaRound(bool shown);  // news on the partner's platform
    void refreshToggle();  // of the secondary buttons

    // --- The chosen building's buttons
    void RefreshTipBtn(bool animated) override;
    bool IsRefreshTipBtnShow() const { return m_bar.isShown(); }
    CityBar& bar() { return m_bar; }

    // --- Counters and notices
    void Update(float seconds);  // once a second
    // A count below 0 is asked for anew.
    void ReflashTip(int tip, int count);
    void UpdateNobilityIcon();
    void AchievementTaskCompleted(int task);
    // Celebrates a new rank, at once or when nothing is in the way.
    void NobilityUpLevel(int level);
    void CheckPlayAchievementTask();
    void RefreshHeroManual() { refreshIcons(); }
    void UnLockMagic(int spell);
    void showSpell();  // the first of those that wait to be looked at
    CityIcon spellIcon() const;
    void GuideBtnTip(int kind);
    void ClearTip(int kind);
    static constexpr int AllTips = 255;

    // A button of the bar, by its tag.
    void bindBarButton(D_Control* button) { onClick(button, &GameFrame::_barClickEvt); }

protected:
    void _initUI() override;
    void _setText() override;

private:
    void startEffects();
    using Action = std::function<void()>;
    // The control's click sounds and acts. Opening a screen folds the side panels first.
    void act(const std::string& path, Action action);
    void open(const std::string& path, const std::string& screen, int tab = 0);
    void _clickEvt(D_Control* control);
    void _barClickEvt(D_Control* button);
    bool mayOpenMenu(D_Control*);

    void initMenus();
    void attackMenu();
    void heroMenu();
    void toggle(D_Canvas* menu);
    void greyEntries();
    void fit(D_Canvas& menu);
    void deselectBuilding();  // ends a move on the map, and lets go of the building
    void attack(bool paid);

    void showPanel();  // of secondary buttons
    void showPanelBriefly();
    void foldPanel();

    void refreshIcons();
    void refreshEdgeIcons();
    bool isUnderMenu(const D_Canvas* icon) const;
    D_Canvas* makeEdgeIcon(const EdgeIcon& door);
    void shineEdgeIcons();
    void refreshNews();
    bool mayPlayNotice() const;
    void _playAchievementTaskCompleted(int task);
    void _playNobilityChangeCompleted(int level);
    void fly(D_Control* control, engine::Point to, Action ended);

    CityBar m_bar{*this};
    std::map<D_Control*, Action> m_actions;
    D_Canvas *m_attackMenu = nullptr, *m_heroMenu = nullptr, *m_panel = nullptr;
    std::map<D_Canvas*, float> m_menuLines;  // by how much they are lower than drawn
    D_Control* m_panelToggle = nullptr;
    std::map<std::string, D_Canvas*> m_edgeIcons;
    float m_panelY = 0;
    bool m_panelOpen = false;
    bool m_togetherShown = true;
    int m_collapsed = -1;  // -1: the first show opens the panel once
    bool m_hidden = false;
    int64_t m_protectShown = -1;
    std::deque<int> m_completed;  // achievements, and new ranks below 0
    bool m_noticePlays = false;
    Effects m_shine;  // on icons that want to be seen
    Effects m_news;   // on the button of the folded panel
    Effects m_award;  // on the rank whose gift waits
    Effects m_cheer;
    Effects m_boss;  // on the way to the battles, while the world boss wants to be fought
    // They shine for their first seconds only.
    bool m_newsWait = false, m_awardWaits = false, m_bossWaits = false;
    std::deque<int> m_spells;  // unlocked, and not yet looked at
};
