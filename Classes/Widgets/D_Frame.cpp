#include "Classes/Widgets/D_Frame.h"

#include "Classes/Widgets/D_Scale9Sprite.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/LayoutLoader.h"
#include "engine/scene/Layer.h"

using namespace engine;

D_Frame* D_Frame::createWithFile(const std::string& path) {
    auto frame = std::make_unique<D_Frame>("");
    return LayoutLoader(*frame).load(path) ? frame.release() : nullptr;
}

D_Frame::D_Frame(const std::string& name, float width, float height)
    : m_name(name), m_root(makeControl<D_Canvas>(width, height)), m_layer(D_UI::Instance()->GetLayer()) {
    // Hidden until it is shown: most pictures are only loaded then.
    m_root->setVisible(false);
    m_width = int(width);
    m_height = int(height);
}

D_Frame::~D_Frame() {
    D_UI::Instance()->forget(this);
    m_root->remove();
}

bool D_Frame::Append(D_Control* control, const std::string& name) {
    if (!m_root->Append(control, name)) return false;
    // The control now has the priority of the outermost canvas, which is 0 only in a frame behind the others.
    constexpr int beforeThoseOfTheFile = -2;
    if (control->GetEvtPriority() == 0) control->SetEvtPriority(beforeThoseOfTheFile);
    return true;
}

void D_Frame::SetSize(int width, int height) {
    m_width = width;
    m_height = height;
    m_root->setContentSize({float(width), float(height)});
    if (m_backgroundSprite) m_backgroundSprite->setContentSize(m_root->getContentSize());
}

void D_Frame::SetPosition(Point position) { m_root->setPosition(position); }

void D_Frame::Center() {
    const Size window = D_UI::Instance()->GetScreenSize();
    SetPosition((window.width - float(m_width)) / 2, (window.height - float(m_height)) / 2);
}

void D_Frame::ZOrder(int z) {
    if (Node* parent = m_root->getParent())
        parent->reorder(m_root, z);
    else
        m_root->setZ(z);
}

void D_Frame::SetLayer(Layer* layer) {
    m_root->remove();
    m_layer = layer;
    if (m_visible && layer) layer->addChild(m_root);
}

void D_Frame::SetVisible(bool visible) {
    if (!m_layer || visible == m_visible) return;
    m_visible = visible;
    // The controls of a hidden frame free their pictures.
    const bool before = std::exchange(g_TextureAutoRelease, true);
    m_root->setVisible(visible);
    if (visible)
        m_layer->addChild(m_root);
    else
        m_root->remove();
    g_TextureAutoRelease = before;
}

void D_Frame::SetEnabled(bool enabled) {
    m_enabled = enabled;
    m_root->SetEnabled(enabled);
}

void D_Frame::SetBackground(D_CtrlImgType kind, const std::string& file, bool inherited) {
    if (m_backgroundSprite) m_backgroundSprite->remove();
    m_backgroundSprite = nullptr;
    if (kind == ImgNone) return;
    m_background = {kind, file};
    m_backgroundInherited = inherited;
    Picture shown = m_background;
    shown.resolve();
    m_backgroundSprite = D_Scale9Sprite::create(shown);
    if (!m_backgroundSprite) return;
    m_backgroundSprite->setAnchor({0, 0});
    m_backgroundSprite->setContentSize({float(m_width), float(m_height)});
    m_backgroundSprite->setVisible(m_showBackground);
    m_root->addChild(m_backgroundSprite, BackgroundZ);
}

void D_Frame::ShowBackground(bool show) {
    m_showBackground = show;
    if (m_backgroundSprite) m_backgroundSprite->setVisible(show);
}

bool D_Frame::IsInheritCtrl(const std::string& name) const { return IsInheritCtrl(m_root->GetControl(name)); }

bool D_Frame::IsInheritCtrl(const D_Control* control) const {
    if (!control || m_root->GetControl(control->GetName()) != control) return false;
    for (const T_Inherit& base : m_bases)
        for (const auto& inherited : base.controls)
            if (inherited == control) return true;
    return false;
}
