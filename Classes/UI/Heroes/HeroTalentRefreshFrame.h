// The window for a hero's talent: the player draws another one, for sparks or with tea, and keeps it or not;
// or he upgrades the current one. The functions that draw and pay are in HeroTalentPaying.cpp.
#pragma once

#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
class Hero;

// What the player pays with for another talent, in the order in which RefreshOptionFrame lists it.
enum E_RefreshHeroTalentOption { TalentForCredits = 0, TalentForTea = 1, TalentForStrongTea = 2 };

class HeroTalentRefreshFrame : public FormBase, public Refreshable {
public:
    HeroTalentRefreshFrame() : FormBase("HeroTalentRefresh.xml") {}
    static HeroTalentRefreshFrame* Instance() { return single<HeroTalentRefreshFrame>(); }

    void Show() override { Show(0, TalentRefreshTab); }
    void ShowFor(const ScreenTarget& target) override;
    // If `hero` is unknown or can't use the tab, shows the best hero who can.
    void Show(uint32_t hero, E_HeroTalentFrameTab tab);
    void SetRefreshOption(E_RefreshHeroTalentOption option);
    void UpdateRefreshBtn();  // updates the price; tea that is used up is no longer the chosen option
    void Refresh() override;
    void Update();         // called once a second: updates the price and the time until the next free draw
    void InitFirstData();  // called before each login
    // Stores the talent that was drawn before the login, and not kept; 0: none.
    void Remember(uint16_t talent) { m_pending = talent; }
    bool hasDrawnGood() const;  // whether a good talent was drawn, and neither kept nor replaced

    // --- Requests
    // How a draw is paid. For those with `Ask`, the player is asked before.
    enum REFRESH_COST { AskTea = 1, AskCredits = 2, Tea = 3, Credits = 4, AskStrongTea = 5 };
    REFRESH_COST costOfOption() const;
    void DoReqRefreshTalent(REFRESH_COST cost);  // draws a talent, unless a question has to be answered first
    void DoReqRePlaceTalent();                   // keeps the talent that was drawn
    void DoReqUpgradeHeroTalent();               // upgrades the hero's current talent
    // The player has agreed to spend sparks. `question` is `PayTalent`, or `PayTalentFull` if he has no room
    // for more receipts.
    void Confirmed(E_PayAlertType question, bool dontAskAgain);
    // Whether the box "Don't ask again" of this question is ticked.
    bool isTicked(E_PayAlertType question) const {
        return (question == PayTalentFull ? m_warnFull : m_askCredits).ticked;
    }
    void Asked() { m_lock.take(); }  // an item has requested a draw: the buttons wait

    // --- Answers
    // `kept` false: the talent was only drawn.
    void RespFreshTalent(uint32_t hero, uint16_t talent, bool kept);
    void Refused() { m_lock.release(); }   // no talent was drawn or kept
    void RespUpgradeTalent(bool learned);  // `learned` false: the server has refused

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _doClose() override;

private:
    const Hero* hero() const;                 // the chosen hero; null: no hero can use the tab
    std::vector<const Hero*> heroes() const;  // heroes in the list, the best first
    void selectValid(uint32_t hero);          // chooses this hero, or the best one if he can't use the tab
    void showList();
    void _selectHeroUp(D_Control* cell);
    void _refreshHeroInfo();  // shows the chosen hero
    void showTalent(const char* canvas, uint16_t talent);
    void showUpgrade();  // shows the next level of the talent, and its price
    bool draw();         // returns false if no request was sent
    void _refreshEvt(D_Control*);
    void _keepEvt(D_Control*);
    void _upgradeEvt(D_Control*);
    void _optionEvt(D_Control*);
    void _shopEvt(D_Control*);
    void _backEvt(D_Control*);
    void answered();          // called whenever `m_lock` is locked or opened
    void showButtonsLater();  // enables the buttons once the player has had time to read
    void enableButton(const char* button, bool on);
    void play(int effect, const char* canvas);  // plays the effect over the icon in the canvas
    void celebrate();                           // a talent was kept or raised
    void stopEffects();

    E_HeroTalentFrameTab m_tab = TalentRefreshTab;
    uint32_t m_hero = 0;     // the chosen hero; 0: none
    uint16_t m_pending = 0;  // the talent that was drawn, and isn't kept yet
    E_RefreshHeroTalentOption m_option = TalentForCredits;
    bool m_optionsFirst = true;  // whether the first tap opens the ways to pay
    bool m_askTea = true;        // whether the player is asked before tea is used
    // Locked while a draw, keeping a talent, or an upgrade is requested.
    RequestLock m_lock{[this] { answered(); }, RequestLock::Pays};
    SkippableQuestion m_askCredits, m_warnFull;  // before sparks are spent; `m_warnFull`: for `PayTalentFull`
    Effects m_effects;
    D_Canvas* m_talents = nullptr;  // the current and the new talent, with the buttons below them
    D_ListBox* m_list = nullptr;    // the heroes
};
