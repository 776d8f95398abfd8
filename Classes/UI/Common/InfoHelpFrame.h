// Help pages: a title and a long text. There are two screens for them, with different layouts and pages.
#pragma once

#include <cstdint>
#include <functional>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"

// The pages of `InfoHelpFrame`.
enum T_InfoHelpType {
    HelpHeroManual,
    HelpUncharted,
    HelpFriendshipDial,
    HelpFestival,
    HelpCamp,
    HelpCampBoss,
    HelpGuildDefence,
    InfoHelpTypes
};

class InfoHelpFrame : public FormBase {
public:
    InfoHelpFrame();
    static InfoHelpFrame* Instance();

    void Show(FormBase* caller, T_InfoHelpType type);
    // Returns the text id for the festival that is shown, or 0. The festivals set this function.
    static std::function<uint32_t()> festivalText;

protected:
    void _initUI() override;
    void _initData() override;
    // Closes without an animation if a caller opens in its place.
    void _closeClickEvt(D_Control*) override { closeToCaller(!m_caller); }

private:
    using FormBase::Show;

    PagedText m_text;
    T_InfoHelpType m_eType = HelpHeroManual;
};

// The pages of `NormalHelpFrame`.
enum E_NormalHelpType {
    HelpNone,
    HelpHeroPeak,
    HelpRecruit,
    HelpLeague,
    HelpGuildShop,
    HelpBarracks,
};

class NormalHelpFrame : public FormBase {
public:
    NormalHelpFrame() : FormBase("NormalHelp.xml") {}
    static NormalHelpFrame* Instance() { return single<NormalHelpFrame>(); }

    void Show(FormBase* caller, E_NormalHelpType type);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control*) override { closeToCaller(true); }

private:
    using FormBase::Show;

    PagedText m_text;
    E_NormalHelpType m_eType = HelpNone;
};
