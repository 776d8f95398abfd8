#include "Classes/UI/Common/InfoHelpFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t {
    TextAboutBell = 2034,
    TextAboutManual = 34761,
    TextAboutHearts = 34951,
    TextAboutLeague = 44220,
    TextAboutYards = 60540,
    TextAboutClubShop = 115104,
    TextAboutHillNights = 115114,
    TextAboutMoor = 122009,
    TextAboutFolkMoot = 125622,
    TextFolkMoot = 125627,
    TextAboutCampBoss = 125658
};

struct InfoPage {
    T_InfoHelpType type;
    uint32_t title, text;
};
constexpr InfoPage infoPages[] = {
    {HelpHeroManual, Texts::HowThisWorks, TextAboutManual},
    {HelpUncharted, Texts::Rules, TextAboutMoor},
    {HelpFriendshipDial, Texts::Rules, TextAboutHearts},
    {HelpFestival, Texts::Rules, 0},  // `festivalText` returns its text
    {HelpCamp, TextFolkMoot, TextAboutFolkMoot},
    {HelpCampBoss, Texts::Rules, TextAboutCampBoss},
    {HelpGuildDefence, Texts::Help, TextAboutHillNights},
};
static_assert(hasRowForEach(infoPages, &InfoPage::type, HelpHeroManual, InfoHelpTypes - 1));

uint32_t textOf(E_NormalHelpType page) {
    switch (page) {
        case HelpNone: return 0;
        case HelpHeroPeak:
        case HelpRecruit: return TextAboutBell;  // also explains the levels beyond the highest normal one
        case HelpLeague: return TextAboutLeague;
        case HelpGuildShop: return TextAboutClubShop;
        case HelpBarracks: return TextAboutYards;
    }
    return 0;
}

}  // namespace

std::function<uint32_t()> InfoHelpFrame::festivalText;

InfoHelpFrame::InfoHelpFrame() : FormBase("InfoHelp.xml") {}
InfoHelpFrame* InfoHelpFrame::Instance() { return single<InfoHelpFrame>(); }

void InfoHelpFrame::Show(FormBase* caller, T_InfoHelpType type) {
    m_caller = caller;
    m_eType = type;
    FormBase::Show();
}

void InfoHelpFrame::_initUI() {
    FormBase::_initUI();
    m_text.attach(get<D_Canvas>("InfoCanvas"), {.label = "LabelContent", .text = "ScrollLabContent"});
}

void InfoHelpFrame::_initData() {
    FormBase::_initData();
    if (m_eType >= InfoHelpTypes) {
        SetTitle("");
        return;
    }
    const InfoPage& page = infoPages[m_eType];
    SetTitle(GetTextInfo(page.title));
    const uint32_t text = m_eType == HelpFestival && festivalText ? festivalText() : page.text;
    if (text) m_text.SetText(GetTextInfo(text));
}

void NormalHelpFrame::Show(FormBase* caller, E_NormalHelpType type) {
    m_caller = caller;
    m_eType = type;
    FormBase::Show();
}

void NormalHelpFrame::_initUI() {
    FormBase::_initUI();
    m_text.attach(get<D_Canvas>("MainCanvas"), {.label = "LabelContent", .text = "ScrollLabContent"});
}

void NormalHelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Help));
}

void NormalHelpFrame::_initData() {
    FormBase::_initData();
    m_text.SetText(GetTextInfo(textOf(m_eType)));
}
