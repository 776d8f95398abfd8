#include "Classes/Widgets/D_ProgressEx.h"

#include <algorithm>

#include "engine/render/Sprite.h"

using namespace engine;

D_ProgressEx::D_ProgressEx(float width, float height) : D_Control(CtrlProgressEx) {
    setContentSize({width, height});
}

Ptr<Sprite> D_ProgressEx::place(const Picture& picture, int z) {
    Ptr<Sprite> sprite = makeSprite(picture);
    const Size room = getContentSize(), size = sprite->getContentSize();
    if (size.width <= 0 || size.height <= 0) return nullptr;
    sprite->setAnchor({0, 0});
    sprite->setScale(room.width / size.width, room.height / size.height);
    addChild(sprite, z);
    return sprite;
}

void D_ProgressEx::SetContentImage(D_CtrlImgType kind, const std::string& name) {
    if (name.empty()) return;
    dropSprite(m_fillSprite);
    m_fill = {kind, name};
    m_fill.resolve();
    m_fillSprite = place(m_fill, 0);
    anchorFill();
}

void D_ProgressEx::SetProBackground(D_CtrlImgType kind, const std::string& name) {
    if (kind == ImgNone || name.empty()) return;
    dropSprite(m_backSprite);
    m_back = {kind, name};
    m_back.resolve();
    m_backSprite = place(m_back, BackgroundZ);
}

void D_ProgressEx::SetDirection(D_ProgressDir direction) {
    if (direction == m_direction) return;
    m_direction = direction;
    anchorFill();
    SetContentValue(m_value);
}

void D_ProgressEx::anchorFill() {
    if (!m_fillSprite) return;
    const bool fromRight = m_direction == ProgressFromRight;
    m_fillSprite->setAnchor(fromRight ? Point{1, 0.5f} : Point{0, 0});
    m_fillSprite->setPosition(fromRight ? Point{getContentSize().width, getContentSize().height / 2}
                                        : Point{0, 0});
}

void D_ProgressEx::SetContentValue(int value) {
    m_value = std::min(value, m_maximum);
    if (!m_fillSprite || !m_fillSprite->getTexture()) return;
    const float ratio = m_value > 0 && m_maximum > 0 ? float(m_value) / m_maximum : 0, rest = 1 - ratio;
    const Rect whole = pictureRect(m_fill, m_fillSprite->getTexture());
    const float left = whole.minX(), top = whole.minY(), width = whole.size.width, height = whole.size.height;
    Sprite& fill = *m_fillSprite;
    switch (m_direction) {
        case ProgressUp: return fill.setTextureRect(left, top + rest * height, width, ratio * height);
        case ProgressFromRight: return fill.setTextureRect(left + rest * width, top, ratio * width, height);
        case ProgressDown: return fill.setTextureRect(left, top + ratio * height, width, rest * height);
        case ProgressFromLeft: return fill.setTextureRect(left, top, ratio * width, height);
    }
}

void D_ProgressEx::ResetSize(float width, float height) {
    setContentSize({width, height});
    if (!m_fillSprite || !m_fillSprite->getTexture()) return;
    const Size whole = pictureRect(m_fill, m_fillSprite->getTexture()).size;
    if (whole.width > 0 && whole.height > 0)
        m_fillSprite->setScale(width / whole.width, height / whole.height);
    anchorFill();
}

D_Control* D_ProgressEx::Clone() {
    auto* copy = makeControl<D_ProgressEx>(getContentSize().width, getContentSize().height);
    copy->SetContentImage(m_fill.kind, m_fill.name);
    copy->SetDirection(m_direction);
    copy->m_maximum = m_maximum;
    copy->SetContentValue(m_value);
    copy->AttributeClone(this);
    return copy;
}
