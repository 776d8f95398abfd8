// The engine calls the `onTextField` functions for what is typed; they change `m_text`, and `_reSetText`
// shows it.
#include "Classes/Widgets/D_TextField.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/Utf8.h"
#include "engine/render/Image.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/text/Fonts.h"

using namespace engine;

namespace {
constexpr int beforeScreens = -100;  // priority: gets touches before the screens
constexpr float cursorWidth = 4;     // in units of layouts
constexpr float blinkSeconds = 0.25f;
constexpr float lineHeight = 1.15f;        // times the font size
constexpr float tipInset = 10;             // pixels
constexpr Color3 tipColor{152, 157, 190};  // for dark fields
}  // namespace

// Gets touches before the screens, but takes none: if the player touches something else, it closes the
// keyboard.
class D_TextField::Elsewhere : public Ref, public TouchDelegate {
public:
    explicit Elsewhere(D_TextField* field) : m_field(field) {}
    bool touchBegan(Touch* touch) override {
        if (m_field->m_open && !m_field->isInside(touch)) m_field->closeKeyboard();
        return false;
    }

private:
    D_TextField* m_field;
};

D_TextField::D_TextField(float width, float height, float fontSize, bool password)
    : m_elsewhere(Ptr<Elsewhere>::adopt(new Elsewhere(this))),
      m_width(width),
      m_height(height),
      m_multiline(fontSize >= 1) {
    m_fontSize = m_multiline ? fontSize : float(int(height / lineHeight));
    init("", "Arial", m_fontSize);
    setSecureTextEntry(password);
    setAnchor({0, 0});
    setColor({0, 0, 0});
    setDimensions({width, height});
    if (!m_multiline) makeCursor();
    turn();
    _resetCursor();
}

void D_TextField::makeCursor() {
    const int width = std::max(2, int(uiScaled(cursorWidth) + 0.5f)), height = std::max(1, int(m_fontSize));
    constexpr uint32_t white = 0xFFFFFFFF;
    std::vector<uint32_t> pixels(size_t(width) * size_t(height), white);
    const Image* image =
        Image::create(width, height, sizeof(uint32_t), reinterpret_cast<uint8_t*>(pixels.data()));
    m_cursor = Sprite::create(Texture::create(*image));
    m_cursor->run(RepeatForever::create(
        Sequence::create({FadeOut::create(blinkSeconds), FadeIn::create(blinkSeconds)})));
    m_cursor->setVisible(false);
    addChild(m_cursor);
    m_cursor->setColor(getColor());
}

// Aligns the text, the cursor and the tip in reading direction.
void D_TextField::turn() {
    setAlignment(IsArial() ? AlignRight : AlignLeft);
    setVerticalAlignment(m_multiline || !IsArial() ? AlignTop : AlignBottom);
    if (m_cursor) m_cursor->setAnchor({IsArial() ? 1.f : 0.f, 0});
    if (!m_tip) return;
    m_tip->SetHorizontalAlignment(IsArial() ? AlignRight : AlignLeft);
    m_tip->setPosition(IsArial() ? -tipInset : tipInset, 0);
}

void D_TextField::ReflashFont() {
    turn();
    if (m_tip) m_tip->ReflashFont();
    _reSetText();
}

void D_TextField::setColor(Color3 color) {
    TextField::setColor(color);
    if (m_cursor) m_cursor->setColor(color);
}

D_TextField::~D_TextField() = default;

// --- Text

// Whether the character is invisible, and only joins letters or changes how the one before it looks.
static bool isJoiner(char32_t letter) {
    const bool isZeroWidth = letter >= 0x200B && letter <= 0x200F;
    const bool selectsVariant = letter >= 0xFE00 && letter <= 0xFE0F;
    return isZeroWidth || selectsVariant;
}

void D_TextField::SetText(const std::string& text) {
    m_text = cutText(text, m_mostBytes);
    while (toUtf32(m_text).size() > size_t(m_mostLetters)) m_text = cutText(m_text, m_text.size() - 1);
    m_firstByte = 0;
    _reSetText();
    _resetTip();
}

bool D_TextField::isFull(size_t bytes) const {
    return m_text.size() + bytes > size_t(m_mostBytes) || toUtf32(m_text).size() >= size_t(m_mostLetters);
}

bool D_TextField::onTextFieldInsertText(TextField*, const char* text, int length) {
    std::string_view rest(text, length);
    if (rest == "\n") {  // the Enter key; line breaks in pasted text are skipped
        closeKeyboard();
        if (m_finished) m_finished();
        return true;
    }
    // Whether a font has the last letter. Joiners after that letter are accepted or skipped with it.
    bool isDrawable = !m_drawableOnly || !m_text.empty();
    while (!rest.empty()) {
        size_t bytes = 0;
        const char32_t letter = nextCharacter(rest, bytes);
        const std::string_view character = rest.substr(0, bytes);
        rest.remove_prefix(character.size());
        if (character == "\n" || character == "\r") continue;
        if (m_numberOnly && (character[0] < '0' || character[0] > '9')) continue;
        if (m_drawableOnly && !isJoiner(letter)) isDrawable = Fonts::shared().canDraw(letter);
        if (!isDrawable) continue;
        if (isFull(character.size())) break;
        m_text += character;
    }
    _reSetText();
    return true;
}

bool D_TextField::onTextFieldDeleteBackward(TextField*, const char*, int length) {
    m_text = cutText(m_text, m_text.size() - std::min(m_text.size(), size_t(length)));
    // Once the visible end of a long line has been deleted, the part before it is shown.
    if (m_firstByte >= m_text.size()) m_firstByte = 0;
    _reSetText();
    return true;
}

void D_TextField::_reSetText() {
    if (m_multiline) {
        setText(m_text);
        return;
    }
    setDimensions({});  // as long as the text, which is measured below
    setText(m_text.substr(m_firstByte));
    while (getContentSize().width > m_width && m_firstByte < m_text.size()) {
        nextCharacter(m_text, m_firstByte);
        setText(m_text.substr(m_firstByte));
    }
    _resetCursor();
}

void D_TextField::_resetCursor() {
    const float length = getContentSize().width;  // length of the visible text
    const bool isEmpty = m_firstByte >= m_text.size();
    if (IsArial()) {
        m_cursorX = isEmpty ? m_width : std::max(0.f, m_width - length);
        setDimensions({m_width, m_height});
    } else {
        m_cursorX = isEmpty ? 0 : length;
        if (isEmpty) setDimensions({m_width, m_height});
    }
    if (m_cursor && m_editable) m_cursor->setPosition(m_cursorX, 0);
}

void D_TextField::SetTip(const std::string& text) {
    m_tipText = text;
    if (!m_tip) {
        m_tip = makeControl<D_Label>(m_width, m_height);
        m_tip->SetBmpFont("font_2.fnt");
        m_tip->SetFontSize(m_fontSize);
        m_tip->SetColor(tipColor);
        addChild(m_tip);
        turn();
    }
    m_tip->SetText(text);
    _resetTip();
}

void D_TextField::_resetTip() {
    if (m_tip) m_tip->setVisible(!m_tipText.empty() && m_text.empty() && !m_open);
}

void D_TextField::SetEditEnable(bool on) {
    m_editable = on;
    if (m_cursor) m_cursor->setVisible(on && m_open);
}

// --- Keyboard and touches

void D_TextField::openKeyboard() {
    m_open = true;
    if (m_cursor) m_cursor->setVisible(true);
    _resetTip();
    attachWithIME();
}

void D_TextField::closeKeyboard() {
    m_open = false;
    if (m_cursor) m_cursor->setVisible(false);
    detachWithIME();
    _resetTip();
}

bool D_TextField::onTextFieldAttachWithIME(TextField*) {
    if (!m_text.empty() && m_cursor && m_editable) m_cursor->setPosition(m_cursorX, 0);
    return false;
}

bool D_TextField::onTextFieldDetachWithIME(TextField*) { return false; }

void D_TextField::onEnter() {
    TextField::onEnter();
    setDelegate(this);
    constexpr bool swallows = true, letsPass = false;
    TouchDispatcher::add(this, m_priority, swallows);
    TouchDispatcher::add(m_elsewhere.get(), beforeScreens, letsPass);
}

void D_TextField::onExit() {
    TouchDispatcher::remove(this);
    TouchDispatcher::remove(m_elsewhere.get());
    if (m_open) closeKeyboard();
    TextField::onExit();
}

// A finger may touch the whole visible box, not only its line of text.
bool D_TextField::isInside(Touch* touch) {
    auto* box = dynamic_cast<D_Control*>(getParent());
    return box && box->IsTouchInRectEx(touch);
}

bool D_TextField::touchBegan(Touch* touch) { return isVisible() && m_editable && isInside(touch); }

void D_TextField::touchEnded(Touch* touch) {
    if (isInside(touch))
        openKeyboard();
    else
        closeKeyboard();
}
