#include "Classes/UI/Common/InfoHelpFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"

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
    D_Canvas* canvas;
    find(canvas, "InfoCanvas");
    m_text.attach(canvas, "LabelContent", "ScrollLabContent", "UpSignImg", "DownSignImg");
}

void InfoHelpFrame::_initData() {
    FormBase::_initData();
    static constexpr struct {
        uint32_t title, text;
    } pages[] = {{Texts::HowThisWorks, TextAboutManual}, {Texts::Rules, TextAboutMoor},
                 {Texts::Rules, TextAboutHearts},        {Texts::Rules, 0},
                 {TextFolkMoot, TextAboutFolkMoot},      {Texts::Rules, TextAboutCampBoss},
                 {Texts::Help, TextAboutHillNights}};
    static_assert(std::size(pages) == InfoHelpTypes);
    if (m_eType >= InfoHelpTypes) {
        SetTitle("");
        return;
    }
    SetTitle(GetTextInfo(pages[m_eType].title));
    uint32_t text = pages[m_eType].text;
    if (m_eType == HelpFestival && festivalText) text = festivalText();
    if (text) m_text.SetText(GetTextInfo(text));
}

void NormalHelpFrame::Show(FormBase* caller, E_NormalHelpType type) {
    m_caller = caller;
    m_eType = type;
    FormBase::Show();
}

void NormalHelpFrame::_initUI() {
    FormBase::_initUI();
    D_Canvas* canvas;
    find(canvas, "MainCanvas");
    m_text.attach(canvas, "LabelContent", "ScrollLabContent", "UpSignImg", "DownSignImg");
}

void NormalHelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Help));
}

void NormalHelpFrame::_initData() {
    FormBase::_initData();
    static constexpr uint32_t texts[] = {
        0, TextAboutBell, TextAboutBell, TextAboutLeague, TextAboutClubShop, TextAboutYards};
    static_assert(std::size(texts) == NormalHelpTypes);
    m_text.SetText(GetTextInfo(m_eType < NormalHelpTypes ? texts[m_eType] : 0));
}
