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
    const Size tip = m_panel->Find("CanvasTip")->getContentSize(), whole = m_panel->getContentSize();
    if (IsArial())
        return float(D_UI::Instance()->GetScreenOffsetL()) + (m_expanded ? 0 : tip.width - whole.width);
    const float edge =
        layout()->GetRoot()->getContentSize().width - float(D_UI::Instance()->GetScreenOffsetR());
    return edge - (m_expanded ? whole.width : tip.width);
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
    m_panel->stopActions();
    m_panel->run(MoveTo::create(0.3f, {place(), m_panel->getPositionY()}));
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
