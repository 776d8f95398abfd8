#include "Classes/Widgets/D_CheckBox.h"

#include "engine/render/Sprite.h"

using namespace engine;

namespace {
// Returns a sprite of the picture, stretched to the size; null if the picture is missing.
Ptr<Sprite> stretched(const Picture& picture, float width, float height) {
    Ptr<Sprite> sprite = makeSprite(picture);
    const Size size = sprite->getContentSize();
    if (size.width <= 0 || size.height <= 0) return nullptr;
    sprite->setAnchor({0, 0});
    sprite->setScale(width / size.width, height / size.height);
    return sprite;
}
}  // namespace

D_CheckBox::D_CheckBox(float width, float height) : D_Control(CtrlCheckBox) {
    setContentSize({width, height});
}

void D_CheckBox::SetBackground(D_CtrlImgType kind, const std::string& file) {
    if (file.empty()) return;
    dropSprite(m_boxSprite);
    m_box = {kind, file};
    m_box.resolve();
    m_boxSprite = stretched(m_box, getContentSize().width, getContentSize().height);
    if (m_boxSprite) addChild(m_boxSprite, BackgroundZ);
}

void D_CheckBox::SetFiller(D_CtrlImgType kind, const std::string& file, int width, int height) {
    if (file.empty()) return;
    dropSprite(m_fillerSprite);
    m_filler = {kind, file};
    m_filler.resolve();
    m_fillerWidth = width;
    m_fillerHeight = height;
    m_fillerSprite = stretched(m_filler, float(width), float(height));
    if (!m_fillerSprite) return;
    m_fillerSprite->setPosition((getContentSize().width - width) * 0.5f,
                                (getContentSize().height - height) * 0.5f);
    m_fillerSprite->setVisible(m_checked);
    addChild(m_fillerSprite);
}

void D_CheckBox::SetChecked(bool checked) {
    m_checked = checked;
    if (m_fillerSprite) m_fillerSprite->setVisible(checked);
}

bool D_CheckBox::touchBegan(Touch* touch) {
    if (!_isCanTouchBegan(touch)) return false;
    SetChecked(!m_checked);
    return true;
}

D_Control* D_CheckBox::Clone() {
    auto* copy = makeControl<D_CheckBox>(getContentSize().width, getContentSize().height);
    copy->SetFiller(m_filler.kind, m_filler.name, m_fillerWidth, m_fillerHeight);
    copy->AttributeClone(this);
    return copy;
}
