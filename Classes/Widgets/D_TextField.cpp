// The engine calls the `onTextField` functions for what is typed; they change `m_text`, and `_reSetText`
// shows it.
#include "Classes/Widgets/D_TextField.h"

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
constexpr float cursorWidth = 4;
constexpr float blinkSeconds = 0.25f;
constexpr float lineHeight = 1.15f;  // times the font size
constexpr float tipInset = 10;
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
    m_cursor = autoreleased(new Sprite);
    const int thick = std::max(2, int(uiScaled(cursorWidth) + 0.5f));
    std::vector<uint32_t> white(size_t(thick) * std::max(1, int(m_fontSize)), 0xFFFFFFFF);
    m_cursor->init(Texture::create(
        *Image::create(thick, std::max(1, int(m_fontSize)), 4, reinterpret_cast<uint8_t*>(white.data()))));
    m_cursor->run(RepeatForever::create(
        Sequence::create({FadeOut::create(blinkSeconds), FadeIn::create(blinkSeconds)})));
    m_cursor->setVisible(false);
    addChild(m_cursor);
    m_cursor->setColor(getColor());
}

// Aligns the text, the caret and the tip in reading direction.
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
    return (letter >= 0x200B && letter <= 0x200F) || (letter >= 0xFE00 && letter <= 0xFE0F);
}

void D_TextField::SetText(const std::string& text) {
    m_text = cutText(text, m_maxLength);
    while (toUtf32(m_text).size() > size_t(m_mostLetters)) m_text = cutText(m_text, m_text.size() - 1);
    m_firstByte = 0;
    _reSetText();
    _resetTip();
}

bool D_TextField::isFull(size_t bytes) const {
    return m_text.size() + bytes > size_t(m_maxLength) || toUtf32(m_text).size() >= size_t(m_mostLetters);
}

bool D_TextField::onTextFieldInsertText(TextField*, const char* text, int length) {
    std::string_view rest(text, length);
    if (rest == "\n") {  // the Enter key; line breaks in pasted text are skipped
        closeKeyboard();
        if (m_finished) m_finished();
        return true;
    }
    bool joins = !m_drawableOnly || !m_text.empty();
    while (!rest.empty()) {
        size_t length = 0;
        const char32_t letter = nextCharacter(rest, length);
        std::string_view character = rest.substr(0, length);
        rest.remove_prefix(character.size());
        if (character == "\n" || character == "\r") continue;
        if (m_numberOnly && (character[0] < '0' || character[0] > '9')) continue;
        // Characters that join letters are skipped, too, if the letter before them was.
        if (m_drawableOnly) joins = isJoiner(letter) ? joins : Fonts::shared().canDraw(letter);
        if (!joins) continue;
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
    setDimensions({});
    setText(m_text.substr(m_firstByte));
    while (getContentSize().width > m_width && m_firstByte < m_text.size()) {
        nextCharacter(m_text, m_firstByte);
        setText(m_text.substr(m_firstByte));
    }
    _resetCursor();
}

void D_TextField::_resetCursor() {
    float shown = getContentSize().width;
    bool empty = m_firstByte >= m_text.size();
    if (IsArial()) {
        m_cursorX = empty ? m_width : std::max(0.f, m_width - shown);
        setDimensions({m_width, m_height});
    } else {
        m_cursorX = empty ? 0 : shown;
        if (empty) setDimensions({m_width, m_height});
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
    TouchDispatcher::add(this, m_priority, true);
    TouchDispatcher::add(m_elsewhere.get(), beforeScreens, false);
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
