#include "Classes/Widgets/D_ProgressEx.h"

#include "Classes/Widgets/ProgressManager.h"
#include "engine/render/Sprite.h"

using namespace engine;

D_ProgressEx::D_ProgressEx(float width, float height) : D_Control(CtrlProgressEx) {
    setContentSize({width, height});
}

Ptr<Sprite> D_ProgressEx::place(const Picture& picture, int z) {
    Ptr<Sprite> sprite = makeSprite(picture);
    Size room = getContentSize(), size = sprite->getContentSize();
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
    m_backSprite = place(m_back, -1);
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
    float f = m_value > 0 && m_maximum > 0 ? float(m_value) / m_maximum : 0;
    Rect whole = pictureRect(m_fill, m_fillSprite->getTexture());
    float x = whole.minX(), y = whole.minY(), width = whole.size.width, height = whole.size.height;
    switch (m_direction) {
        case ProgressUp: m_fillSprite->setTextureRect(x, y + (1 - f) * height, width, f * height); break;
        case ProgressFromRight:
            m_fillSprite->setTextureRect(x + (1 - f) * width, y, f * width, height);
            break;
        case ProgressDown: m_fillSprite->setTextureRect(x, y + f * height, width, (1 - f) * height); break;
        case ProgressFromLeft: m_fillSprite->setTextureRect(x, y, f * width, height); break;
    }
}

void D_ProgressEx::ResetSize(float width, float height) {
    setContentSize({width, height});
    if (!m_fillSprite || !m_fillSprite->getTexture()) return;
    Size whole = pictureRect(m_fill, m_fillSprite->getTexture()).size;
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

// --- Bars over the map

ProgressManager* ProgressManager::Instance() {
    static ProgressManager manager;
    return &manager;
}

D_Progress* ProgressManager::Create(float width, float height) {
    if (D_Progress* bar = m_bars.take()) {
        bar->ResetSize(width, height);
        return bar;
    }
    auto* bar = makeControl<D_Progress>(width, height);
    bar->SetInsideDist(8);
    return m_bars.add(bar);
}

D_ProgressEx* ProgressManager::CreateEx(float width, float height) {
    if (D_ProgressEx* bar = m_barsEx.take()) {
        bar->ResetSize(width, height);
        return bar;
    }
    return m_barsEx.add(makeControl<D_ProgressEx>(width, height));
}
