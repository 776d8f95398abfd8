// The skills of finished soul arms: a catalogue of all skills, and a page on which the player draws another
// skill and decides whether to take it.
#pragma once

#include <cstdint>

#include "Classes/Net/NetCenter/SoulArmsMessages.h"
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

// With what the player pays for a draw: sparks, fine polish (`SkillForPolish`) or old polish.
enum E_RefreshSoulArmsSkillOption { SkillForCredits = 0, SkillForPolish = 1, SkillForOldPolish = 2 };

class SoulArmsSkillFrame : public FormBase, public Refreshable {
public:
    SoulArmsSkillFrame() : FormBase("SoulArmsSkill.xml") {}
    static SoulArmsSkillFrame* Instance() { return single<SoulArmsSkillFrame>(); }

    // Opens the page for draws with the first finished soul arm; if there is none, the catalogue.
    void Show() override;
    static constexpr bool Catalogue = true, Draws = false;
    // Opens the catalogue, or the page for draws. `kind`: the soul arm whose skill is shown first.
    void ShowType(bool catalogue, const SoulArmsBaseInfo* kind);
    void Refresh() override { UpdateRefreshBtn(); }
    void InitFirstData();  // called before every login: resets how draws are paid, and all questions

    // --- Draws (SoulArmsSkillDraws.cpp)
    void SetRefreshOption(int option);  // an `E_RefreshSoulArmsSkillOption`
    // Shows the price of a draw. If the chosen polish is used up, chooses the next kind of payment.
    void UpdateRefreshBtn();

    // How a draw is paid, and whether the player should be asked first.
    enum REFRESH_COST { AskPolish = 1, AskCredits = 2, Polish = 3, Credits = 4, AskOldPolish = 5 };
    void DoReqRefreshSkill(int cost);  // draws a skill, or asks first; `cost`: a `REFRESH_COST`
    void RequestResetSkill(int id, E_SoulArmsSkillStep step);  // draws or takes a skill without a question
    void Asked() { m_lock.take(); }  // called when polish was used: the buttons wait for the skill
    // Called when the player has agreed to spend sparks. `full`: he has agreed although the receipts that he
    // gets don't fit.
    void Confirmed(int id, bool full, bool dontAskAgain);
    // Whether the box "Don't ask again" is ticked when the question about sparks opens.
    bool isTicked(bool full) const { return (full ? m_warnFull : m_askCredits).ticked; }
    // Called when a skill was drawn or taken. `done`: false if it was refused.
    void RespSoulArmsResetSkill(bool done, E_SoulArmsSkillStep step);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    const SoulArmsBaseInfo* kind() const;

    // --- The catalogue
    void _initSoulArmsSkill();
    void _ShowTip(int type, int level);  // shows a skill of the catalogue

    // --- The page for draws
    void _initSoulArmsInfo();                    // lists the finished soul arms
    void select(uint16_t id);                    // chooses one of the finished soul arms
    void _ShowSelSkillInfo();                    // shows the chosen soul arm's skill
    void explain(const SoulArmsBaseInfo& kind);  // shows which heroes can wear the soul arm

    // --- SoulArmsSkillDraws.cpp
    const SoulArmsSkillInfo* candidate() const;  // the drawn skill, until the player takes it; null: none
    void _initSoulArmsChangeInfo();              // shows the drawn skill
    void refreshClick();
    void optionClick();
    void chooseOption();  // chooses to pay with fine polish if the player has some, else with sparks
    REFRESH_COST costOfOption() const;
    // Asks whether to pay with this polish; does nothing if the player can't.
    void askForPolish(uint16_t polish);
    void drawForSparks(bool asksFirst);
    void SetRefreshEnable(bool on);

    bool m_catalogue = false;
    uint16_t m_id = 0;  // the soul arm whose skill is shown, unless the catalogue is open
    D_ListBox *m_skills = nullptr, *m_own = nullptr;  // lists in the catalogue, and on the page for draws
    int m_type = 0, m_level = 1;  // type and level of the skill that the catalogue explains
    // The texts of a skill in the catalogue, of the soul arm's skill, and of the drawn one.
    PagedText m_text, m_oldText, m_newText;
    InnerPop m_tip;
    Effects m_icon, m_drawn;  // effects on a skill in the catalogue, and on the drawn skill

    int m_option = SkillForCredits;
    bool m_optionsFirst = true;  // the first tap on the button shows the options
    bool m_askPolish = true;     // whether the player is asked before polish is used
    SkippableQuestion m_askCredits, m_warnFull;
    RequestLock m_lock{[this] {
                           if (layout() && !m_catalogue) _initSoulArmsChangeInfo();
                       },
                       RequestLock::Pays};
};
