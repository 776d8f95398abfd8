#include "Classes/UI/Base/EdgePanel.h"

#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

void EdgePanel::_initUI() {
    BaseFrame::_initUI();
    find(m_panel, "Panel");
    onClick("Panel.CanvasTip", [this] { tipClick(); });
}

void EdgePanel::_initData() {
    BaseFrame::_initData();
    m_expanded = false;
    m_panel->stopActions();
    m_panel->setPositionX(place());
}

float EdgePanel::place() const {
    const float tab = m_panel->Find("CanvasTip")->getContentSize().width;
    const float panel = m_panel->getContentSize().width;
    if (IsArial()) return float(D_UI::Instance()->GetScreenOffsetL()) + (m_expanded ? 0 : tab - panel);
    const float edge =
        layout()->GetRoot()->getContentSize().width - float(D_UI::Instance()->GetScreenOffsetR());
    return edge - (m_expanded ? panel : tab);
}

void EdgePanel::DoExpand(bool open) {
    if (open == m_expanded) return;
    if (open) {
        if (!IsShow()) Show();
        Screens::foldPanels();
        if (HeadUpDisplay* city = headUpDisplay("GameFrame")) city->ResetControl();
    }
    m_expanded = open;
    slides(open);
    if (!IsShow()) return;
    constexpr float seconds = 0.3f;
    m_panel->stopActions();
    m_panel->run(MoveTo::create(seconds, {place(), m_panel->getPositionY()}));
}

void EdgePanel::Close(bool animated) {
    if (!IsShow()) return;
    m_expanded = false;
    BaseFrame::Close(animated);
}

void EdgePanel::ScreenOffsetChanged(int, int) {
    if (!IsShow()) return;
    m_panel->stopActions();
    m_panel->setPositionX(place());
}
