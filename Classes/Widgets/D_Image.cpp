// `build` makes the sprite, `fit` scales it to the control.
#include "Classes/Widgets/D_Image.h"

#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/ColorUtils.h"
#include "engine/render/Image.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

using namespace engine;

namespace {
constexpr float pressedScale = 0.85f;
}

D_Image::D_Image(float width, float height, int type) : D_Control(type) { setContentSize({width, height}); }

D_Image::~D_Image() { dropSprite(m_sprite); }

void D_Image::SetImage(D_CtrlImgType kind, const std::string& name) {
    if (m_gray) SetGray(false);
    m_picture = {kind, name};
    // The old sprite is removed last, so that the same picture isn't read again.
    Ptr<Sprite> old = std::move(m_sprite);
    if (!name.empty() && (!m_releaseTexture || mayHaveTextures())) build();
    dropSprite(old);
}

void D_Image::build() {
    m_picture.resolve();
    place(makeSprite(m_picture));
    applyGray();
    if (m_opacity != 255) m_sprite->setOpacity(m_opacity);
}

void D_Image::place(Sprite* sprite) {
    m_sprite = sprite;
    m_isSpriteGray = false;
    sprite->setAnchor({0, 0});
    addChild(sprite);
    fit();
}

void D_Image::SetImage(const Image& image) {
    if (m_gray) SetGray(false);
    m_picture = {};
    Ptr<Sprite> old = std::move(m_sprite);
    place(Sprite::create(Texture::create(image)));
    dropSprite(old);
}

void D_Image::ClearImage() {
    if (m_gray) SetGray(false);
    m_picture = {};
    m_opacity = 255;
    dropSprite(m_sprite);
}

void D_Image::SetSizeMode(D_ImgSizeMode mode) {
    if (mode == m_sizeMode) return;
    m_sizeMode = mode;
    fit();
}

// While pressed, the picture shrinks towards the middle.
void D_Image::fit(float press) {
    if (!m_sprite) return;
    const Size room = getContentSize(), size = m_sprite->getContentSize();
    if (size.width <= 0 || size.height <= 0) return;
    float scaleX = room.width / size.width, scaleY = room.height / size.height;
    if (m_sizeMode == SizeFit) scaleX = scaleY = std::min(scaleX, scaleY);
    if (m_sizeMode == SizeNatural) scaleX = scaleY = 1;
    scaleX *= press;
    scaleY *= press;
    m_sprite->setScale(scaleX, scaleY);
    m_sprite->setPosition((room.width - size.width * scaleX) / 2, (room.height - size.height * scaleY) / 2);
}

void D_Image::SetGray(bool gray) {
    D_Control::SetGray(gray);
    if (gray == m_gray) return;
    m_gray = gray;
    if (!m_sprite && !m_picture.empty() && mayHaveTextures()) build();
    applyGray();
}

void D_Image::applyGray() {
    if (!m_sprite || m_isSpriteGray == m_gray) return;
    m_isSpriteGray = m_gray;
    ColorUtils::shade(m_sprite, m_picture.name, m_gray);
}

void D_Image::SetImageRect(float x, float y, float width, float height) {
    if (!m_sprite) reloadTexture();
    Size room = getContentSize();
    if (!m_sprite || !m_sprite->getTexture() || room.width <= 0 || room.height <= 0) return;
    const Rect whole = pictureRect(m_picture, m_sprite->getTexture());
    const float partX = width / room.width, partY = height / room.height;
    const float top = partY == 1 ? y : whole.size.height * (1 - partY);
    m_sprite->setTextureRect(whole.minX() + x, whole.minY() + top, partX * whole.size.width,
                             partY * whole.size.height);
}

void D_Image::SetRatio(double part, double whole) {
    const auto ratio = float(whole > 0 ? std::clamp(part / whole, 0.0, 1.0) : 0);
    // Bars fill in reading direction: in Arabic from the right, so that their left part is missing.
    const float missing = IsArial() ? 1 - ratio : 0;
    if (!m_sprite && !m_picture.empty()) build();  // the picture is needed even while it is hidden
    if (!m_sprite || !m_sprite->getTexture()) return;
    const Size room = getContentSize();
    SetImageRect(missing * pictureRect(m_picture, m_sprite->getTexture()).size.width, 0, ratio * room.width,
                 room.height);
    m_sprite->setPositionX(missing * room.width);
}

// --- Pictures on demand

void D_Image::releaseTexture() {
    if (!m_releaseTexture || m_picture.kind == ImgNone || !m_sprite) return;
    D_Control::releaseTexture();
    // A picture that is cut, as a bar, keeps its sprite: loaded again, it would be shown whole.
    Texture* texture = m_sprite->getTexture();
    if (texture && m_sprite->getTextureRect().size.width < pictureRect(m_picture, texture).size.width) return;
    dropSprite(m_sprite);
}

void D_Image::reloadTexture() {
    if (!mayHaveTextures()) return;
    D_Control::reloadTexture();
    if (m_picture.kind == ImgNone) return;
    if (!m_sprite && !m_picture.name.empty()) build();
    applyGray();
}

// --- Frame animation

void D_Image::AppendAnimFrame(D_CtrlImgType kind, const std::string& name) {
    m_frames.push_back({kind, name});
}

void D_Image::PlayAnim(const EventHandler& ended, int passes) {
    if (m_frames.empty() || m_frame >= 0) return;
    m_frame = 0;
    m_passes = passes;
    m_passesDone = 0;
    m_ended = ended;
    m_pictureBefore = m_picture;
    schedule(bind(this, &D_Image::step), m_interval);
}

void D_Image::step(float) {
    if (m_frame < int(m_frames.size())) {
        const Picture& next = m_frames[m_frame++];
        SetImage(next.kind, next.name);
        return;
    }
    ++m_passesDone;
    if (m_passes <= 0 || m_passesDone < m_passes) {
        m_frame = 0;
        return;
    }
    endAnim();
    EventHandler ended = std::exchange(m_ended, {});
    ended(this);
}

void D_Image::endAnim() {
    if (m_frame < 0) return;
    m_frame = -1;
    unschedule(bind(this, &D_Image::step));
    SetImage(m_pictureBefore.kind, m_pictureBefore.name);
}

void D_Image::onExit() {
    endAnim();
    D_Control::onExit();
}

// --- Touches

bool D_Image::touchBegan(Touch* touch) {
    if (!D_Control::touchBegan(touch)) return false;
    if (IsZoomEnable() && !m_isRepeat) fit(pressedScale);
    _touchDownEvt();
    return true;
}

void D_Image::touchEnded(Touch* touch) {
    if (IsZoomEnable()) fit();
    if (!IsTouchInRectEx(touch)) return;
    Ptr<D_Image> alive(this);
    _touchUpEvt();
    m_touchActive = false;
}

void D_Image::touchCancelled(Touch* touch) {
    if (IsZoomEnable()) fit();
    D_Control::touchCancelled(touch);
}

D_Control* D_Image::Clone() {
    auto* copy = makeControl<D_Image>(getContentSize().width, getContentSize().height);
    copy->m_sizeMode = m_sizeMode;
    if (m_picture.kind != ImgNone) copy->SetImage(m_picture.kind, m_picture.name);
    copy->AttributeClone(this);
    return copy;
}

// --- Colour of the sprite

void D_Image::setOpacity(uint8_t opacity) {
    m_opacity = opacity;
    reloadTexture();
    if (m_sprite) m_sprite->setOpacity(opacity);
    setBackgroundOpacity(opacity);
}

void D_Image::setColor(Color3 color) {
    if (m_sprite) m_sprite->setColor(color);
}
Color3 D_Image::getColor() const { return m_sprite ? m_sprite->getColor() : Color3{0, 0, 0}; }
Color3 D_Image::getDisplayedColor() const {
    return m_sprite ? m_sprite->getDisplayedColor() : Color3{0, 0, 0};
}
uint8_t D_Image::getDisplayedOpacity() const { return m_sprite ? m_sprite->getDisplayedOpacity() : 0; }
uint8_t D_Image::getOpacity() const { return m_sprite ? m_sprite->getOpacity() : 0; }
void D_Image::setOpacityModifyRGB(bool on) {
    if (m_sprite) m_sprite->setOpacityModifyRGB(on);
}
bool D_Image::isOpacityModifyRGB() const { return m_sprite && m_sprite->isOpacityModifyRGB(); }
bool D_Image::isCascadeColorEnabled() const { return m_sprite && m_sprite->isCascadeColorEnabled(); }
void D_Image::setCascadeColorEnabled(bool on) {
    if (m_sprite) m_sprite->setCascadeColorEnabled(on);
}
void D_Image::updateDisplayedColor(Color3 parent) {
    if (m_sprite) m_sprite->updateDisplayedColor(parent);
}
bool D_Image::isCascadeOpacityEnabled() const { return m_sprite && m_sprite->isCascadeOpacityEnabled(); }
void D_Image::setCascadeOpacityEnabled(bool on) {
    if (m_sprite) m_sprite->setCascadeOpacityEnabled(on);
}
void D_Image::updateDisplayedOpacity(uint8_t parent) {
    if (m_sprite) m_sprite->updateDisplayedOpacity(parent);
}
