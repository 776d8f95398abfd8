#include "engine/text/TextField.h"

#include "engine/base/Utf8.h"

namespace engine {

TextField* TextField::create(const std::string& font, float size) {
    auto* field = autoreleased(new TextField);
    return field->init("", font, size) ? field : nullptr;
}

void TextField::setDelegate(TextFieldDelegate* delegate) {
    m_delegate = delegate;
    m_delegateRef = dynamic_cast<Ref*>(delegate);
}

bool TextField::attachWithIME() {
    if (attached() == this) {
        attach(this);  // shows the keyboard again: a phone's back key may have hidden it
        return true;
    }
    if (auto* other = dynamic_cast<TextField*>(attached()); other && !other->detachWithIME()) return false;
    if (ask([this](auto& d) { return d.onTextFieldAttachWithIME(this); })) return false;
    attach(this);
    return true;
}

bool TextField::detachWithIME() {
    if (attached() != this) return true;
    if (ask([this](auto& d) { return d.onTextFieldDetachWithIME(this); })) return false;
    attach(nullptr);
    return true;
}

void TextField::onExit() {
    // Hides the keyboard even if the delegate refuses.
    if (attached() == this && !detachWithIME()) attach(nullptr);
    Label::onExit();
}

void TextField::insertText(const std::string& utf8) {
    if (ask([&](auto& d) { return d.onTextFieldInsertText(this, utf8.data(), int(utf8.size())); })) return;
    setText(getText() + utf8);
}

void TextField::deleteBackward() {
    std::string text = getText();
    if (text.empty()) return;
    size_t begin = text.size() - 1;
    while (begin > 0 && (text[begin] & 0xC0) == 0x80) --begin;  // skips the later bytes of a character
    std::string deleted = text.substr(begin);
    if (ask([&](auto& d) { return d.onTextFieldDeleteBackward(this, deleted.data(), int(deleted.size())); }))
        return;
    setText(text.substr(0, begin));
}

void TextField::setSecureTextEntry(bool dots) {
    m_secure = dots;
    layOut();
}

std::string TextField::shownText() {
    if (!m_secure) return getText();
    std::string dots;
    for (size_t i = 0, count = toUtf32(getText()).size(); i < count; ++i) dots += "•";
    return dots;
}

}  // namespace engine
