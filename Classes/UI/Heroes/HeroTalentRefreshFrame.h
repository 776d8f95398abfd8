// A hero's talent: another one is drawn, for sparks or with tea, and kept or not; or the present one is
// raised.
#pragma once

#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
class Hero;

enum E_HeroTalentFrameTab { TalentRefreshTab = 0, TalentUpgradeTab = 1 };
enum E_RefreshHeroTalentOption { TalentForCredits = 0, TalentForTea = 1, TalentForStrongTea = 2 };

class HeroTalentRefreshFrame : public FormBase, public Refreshable {
public:
    HeroTalentRefreshFrame() : FormBase("HeroTalentRefresh.xml") {}
    static HeroTalentRefreshFrame* Instance() { return single<HeroTalentRefreshFrame>(); }

    void Show() override { Show(0, TalentRefreshTab); }
    void ShowFor(const ScreenTarget& target) override;
    // For an unknown hero, or one who can't have it, the best who can.
    void Show(uint32_t hero, E_HeroTalentFrameTab tab);
    void SetRefreshOption(int option);
    void UpdateRefreshBtn();  // the price
    void Refresh() override { UpdateRefreshBtn(); }
    void Update();                                          // once a second
    void InitFirstData();                                   // before every login
    void Remember(uint16_t talent) { m_pending = talent; }  // which was drawn and not kept before
    bool hasDrawnGood() const;                              // and neither kept nor thrown away

    // How a draw is paid; the first two and the last ask before.
    enum REFRESH_COST { AskTea = 1, AskCredits = 2, Tea = 3, Credits = 4, AskStrongTea = 5 };
    void DoReqRefreshTalent(int cost);
    void DoReqRePlaceTalent();
    void DoReqUpgradeHeroTalent();
    // Sparks may be spent; full: though no more receipts fit.
    void Confirmed(bool full, bool dontAskAgain);
    bool isTicked(bool full) const { return (full ? m_warnFull : m_askCredits).ticked; }
    void Asked() { m_lock.take(); }  // by an item, for a draw: the button waits

    // --- Answers
    void RespFreshTalent(uint32_t hero, uint16_t talent, bool kept);
    void Refused() { m_lock.release(); }
    void RespUpgradeTalent(bool learned);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _doClose() override;

private:
    const Hero* hero() const;
    std::vector<const Hero*> heroes() const;  // who can have it, the best first
    void selectValid(uint32_t hero);
    void showList();
    void _selectHeroUp(D_Control* cell);
    void _refreshHeroInfo();
    void showTalent(const char* canvas, uint16_t talent);
    void showUpgrade();
    bool draw();
    void _refreshEvt(D_Control*);
    void _keepEvt(D_Control*);
    void _upgradeEvt(D_Control*);
    void _optionEvt(D_Control*);
    void _shopEvt(D_Control*);
    void _backEvt(D_Control*);
    void answered();
    void enable(const char* button, const char* image, bool on);
    void play(std::initializer_list<int> effects, const char* canvas);
    void stopEffects();

    E_HeroTalentFrameTab m_tab = TalentRefreshTab;
    uint32_t m_hero = 0;
    uint16_t m_pending = 0;  // drawn, and not kept yet
    int m_option = TalentForCredits;
    bool m_optionsFirst = true;  // the first tap shows how to pay
    bool m_askTea = true;
    // For a draw, for keeping it, and for a better one.
    RequestLock m_lock{[this] { answered(); }, RequestLock::Pays};
    SkippableQuestion m_askCredits, m_warnFull;
    Effects m_effects;
    D_Canvas* m_talents = nullptr;
    D_ListBox* m_list = nullptr;
};
