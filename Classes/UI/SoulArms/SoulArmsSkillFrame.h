// The skills of finished soul arms: a catalogue of all skills, and a page on which the player draws another
// skill and decides whether to take it.
#pragma once

#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
struct SoulArmsBaseInfo;
struct SoulArmsSkillInfo;

enum E_RefreshSoulArmsSkillOption { SkillForCredits = 0, SkillForPolish = 1, SkillForOldPolish = 2 };

class SoulArmsSkillFrame : public FormBase, public Refreshable {
public:
    SoulArmsSkillFrame() : FormBase("SoulArmsSkill.xml") {}
    static SoulArmsSkillFrame* Instance() { return single<SoulArmsSkillFrame>(); }

    // Opens the page of the first finished soul arm; if there is none, the catalogue.
    void Show() override;
    void ShowType(bool catalogue, const SoulArmsBaseInfo* kind);
    void SetRefreshOption(int option);  // an `E_RefreshSoulArmsSkillOption`
    void UpdateRefreshBtn();
    void Refresh() override { UpdateRefreshBtn(); }
    void InitFirstData();  // called before every login

    // How a draw is paid, and whether the player should be asked first.
    enum REFRESH_COST { AskPolish = 1, AskCredits = 2, Polish = 3, Credits = 4, AskOldPolish = 5 };
    void DoReqRefreshSkill(int cost);          // a `REFRESH_COST`
    void RequestResetSkill(int id, int step);  // an E_SoulArmsSkillStep
    void Asked() { m_lock.take(); }            // called when polish was used: the buttons wait for the skill
    // Called when the player has agreed to spend sparks. `full`: although the receipts that he gets don't
    // fit.
    void Confirmed(int id, bool full, bool dontAskAgain);
    bool isTicked(bool full) const { return (full ? m_warnFull : m_askCredits).ticked; }
    void RespSoulArmsResetSkill(bool done, bool taken);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    const SoulArmsBaseInfo* kind() const;
    const SoulArmsSkillInfo* candidate() const;
    void refreshClick();
    void optionClick();

    void _initSoulArmsSkill();
    void _ShowTip(int type, int level);  // shows a skill of the catalogue

    void _initSoulArmsInfo();
    void select(uint16_t id);
    void _ShowSelSkillInfo();
    void _initSoulArmsChangeInfo();
    REFRESH_COST costOfOption() const;
    void SetRefreshEnable(bool on);
    void explain(const SoulArmsBaseInfo& kind);

    bool m_catalogue = false;
    uint16_t m_id = 0;  // the soul arm whose skill is shown, unless the catalogue is open
    int m_option = SkillForCredits;
    bool m_optionsFirst = true, m_askPolish = true;
    SkippableQuestion m_askCredits, m_warnFull;
    RequestLock m_lock{[this] {
                           if (layout() && !m_catalogue) _initSoulArmsChangeInfo();
                       },
                       RequestLock::Pays};

    D_ListBox *m_skills = nullptr, *m_own = nullptr;
    int m_type = 0, m_level = 1;  // type and level of the skill that the catalogue explains
    PagedText m_text, m_oldText, m_newText;
    InnerPop m_tip;
    Effects m_icon, m_drawn;
};
