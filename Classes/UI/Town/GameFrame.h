// The controls over the player's town: what he has, the buttons and menus that open other screens, and the
// buttons of the chosen building (CityBar). Its menus are in GameFrameMenus.cpp, icons at the edge in
// CityIcons.cpp, counters and notices in CityNotices.cpp. City.cpp installs it.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>

#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Town/CityBar.h"

class GameFrame : public PlayerInfoFrame, public HeadUpDisplay {
public:
    GameFrame();
    static GameFrame* Instance();
    RecoverOrder GetFrameRecoverOrder() const override { return MainScreensFirst; }

    void Show() override;
    void ShowFrame() override;
    void Close(bool animated = false) override;
    void ShowCompleted();          // called when the town has been shown, or the loading screen has closed
    void ShowAll();                // shows all controls again that `HideAll` has hidden
    void HideAll();                // hides all controls until `ShowAll`
    void ResetControl() override;  // closes menus, panel and the building's buttons
    void UnExpandAll();            // folds the chat and similar panels
    void ResetAll();               // called for a new login
    void ShowAttack();             // opens the attack menu, or closes it if it is open
    void HiddienMoreBtn();         // closes the menus of heroes and attacks
    // Whether a menu or the buttons of a building are open. Then the player is about to open something, and
    // shouldn't be interrupted.
    bool isMenuOpen() const;
    bool foldMenus();  // false: none was open
    // Whether the player is choosing the place of a new building, which he hasn't paid for yet.
    static bool isPlacingBuilding();
    // Shows or hides the entry of cooperative battles in the attack menu. Its state comes from
    // `City::setIconState`.
    void ReflashMultiPveBtnState();
    // Does nothing if the layout isn't loaded yet, or lacks the control.
    void ShowControl(const std::string& path, bool visible);

    void UpdatePlayerInfoData(int updateType, bool animated) override;  // E_UpdatePlayerType
    void SetPlayerName(const std::string& name);
    void SetShopNum(int count);         // how many buildings can be built now
    void ShowEditButton(bool enabled);  // false: greys the button of the layout editor
    void SetLumoxaRound(bool shown);    // the red dot for news on the partner's platform
    void refreshToggle();               // updates the button that opens the panel

    // --- The chosen building's buttons
    static constexpr bool Animated = true, AtOnce = false;  // values for `animated`
    void RefreshTipBtn(bool animated) override;  // shows the buttons, or hides them if no building is chosen
    bool IsRefreshTipBtnShow() const { return m_bar.isShown(); }
    CityBar& bar() { return m_bar; }

    // --- Counters and notices
    void Update(float seconds);  // called once a second, and by `City::refresh`
    static constexpr int CountAgain = -1;
    void ReflashTip(int tip, int count = CountAgain);  // `tip`: an `E_GameFrame_TipType`
    void UpdateNobilityIcon();                         // shows the player's rank
    // These two celebrate an achievement or a new rank, at once or when no window or guide is open.
    void AchievementTaskCompleted(int task);
    void NobilityUpLevel(int level);
    void CheckPlayAchievementTask();  // starts the next celebration that waits, if it can be seen now
    void RefreshHeroManual() { refreshNews(); }
    void UnLockMagic(int spell);  // announces a new spell by an icon
    void showSpell();             // shows the first unlocked spell that wasn't seen yet
    CityIcon spellIcon() const;
    // Hands that point at something new. `GuideBtnTip` shows only `HandToPower`, and nothing calls it.
    enum Hand { HandToPower = 0, HandToHelp = 1, AllHands = 255 };
    void GuideBtnTip(int hand);
    void ClearTip(int hand);

    // Connects a button of the bar. Its tag is the action.
    void bindBarButton(D_Control* button) { onClick(button, &GameFrame::_barClickEvt); }

protected:
    void _initUI() override;
    void _setText() override;

private:
    void startEffects();  // also shows the chat at the edge
    using Action = std::function<void()>;
    // Sets the action of a control. `open` sets an action that closes the side panels, then opens a screen.
    void act(const std::string& path, Action action);
    void open(const std::string& path, const std::string& screen, int tab = 0);
    // As `open`, but asks a player who has no name for his name instead.
    void openNamed(const std::string& path, const std::string& screen, int tab = 0);
    void _clickEvt(D_Control* control);
    void _barClickEvt(D_Control* button);

    void initPanel();
    void initCorners();
    void initMenus();
    bool mayOpenMenu(D_Control* button);
    void toggleHeroMenu();
    void toggle(D_Canvas* menu);
    void greyEntries();  // greys the menus' entries that the player can't use yet
    void fitHeight(D_Canvas& menu);
    void deselectBuilding();  // deselects the building, and ends its move on the map
    // Searches for a town to raid. `revives`: the player has agreed to revive his dead heroes for sparks.
    void attack(bool revives);

    void showPanel();  // the panel of secondary buttons
    void showPanelBriefly();
    void foldPanel();

    // The state that `City::setIconState` has set for the entry of a menu; hidden: none was set.
    static CityIcon menuEntryState(const std::string& entry);
    void refreshIcons();  // updates the icons at the edge, and the world boss in the attack menu
    void refreshEdgeIcons();
    bool isUnderMenu(const D_Canvas* icon) const;
    D_Canvas* makeEdgeIcon(const EdgeIcon& edgeIcon);
    void shineEdgeIcons();
    void refreshNews();  // marks and effects on buttons behind which the player can get or do something
    bool mayPlayNotice() const;
    void _playAchievementTaskCompleted(int task);
    void _playNobilityChangeCompleted(int level);
    void fly(D_Control* control, engine::Point to, Action ended);

    CityBar m_bar{*this};
    std::map<D_Control*, Action> m_actions;
    D_Canvas *m_attackMenu = nullptr, *m_heroMenu = nullptr, *m_panel = nullptr;
    std::map<D_Canvas*, float> m_menuCuts;  // by how much each menu is shorter than in the layout
    D_Control* m_panelToggle = nullptr;     // the button that opens the panel
    std::map<std::string, D_Canvas*> m_edgeIcons;
    float m_panelY = 0;  // the folded panel's position
    bool m_panelOpen = false;
    bool m_togetherShown = true;  // whether the attack menu has the entry of cooperative battles
    enum class PanelRule {
        OpensBriefly,  // when the town is shown for the first time after a login
        StaysOpen,     // during that moment
        Folds,         // whenever the player does something else
    } m_panelRule = PanelRule::OpensBriefly;
    bool m_hidden = false;        // whether `HideAll` has hidden the screen
    int64_t m_protectShown = -1;  // seconds of protection that are shown; -1: none yet
    struct Celebration {
        enum Kind { Achievement, Rank } kind;
        int id;  // id of the achievement, or number of the rank
        bool operator==(const Celebration&) const = default;
    };
    std::deque<Celebration> m_completed;  // achievements and ranks that wait for their celebration
    bool m_noticePlays = false;
    Effects m_shine;  // on the rankings' button, and on one icon at the edge
    Effects m_news;   // on the button of the folded panel
    Effects m_award;  // on the rank, if its reward wasn't taken yet
    Effects m_cheer;  // effects on a celebrated achievement or rank
    Effects m_boss;   // on the button of the attack menu, while the world boss can be fought
    // Whether there is a reason for `m_news`, `m_award` and `m_boss`. Each of them starts when the reason
    // appears, and stops with it or when the town's screen closes.
    bool m_newsWait = false, m_awardWaits = false, m_bossWaits = false;
    std::deque<int> m_spells;  // unlocked spells that the player hasn't seen yet
};
