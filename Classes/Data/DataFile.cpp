#include "Classes/Data/DataFile.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <string_view>

namespace {

bool isBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
char* skipBlanks(char* at) {
    while (isBlank(*at)) ++at;
    return at;
}

// Nearly all characters of a file are tested for these two ends.
struct Ends {
    bool ends[256] = {true};
    constexpr explicit Ends(std::string_view characters) {
        for (char c : characters) ends[uint8_t(c)] = true;
    }
    char* find(char* at) const {
        while (!ends[uint8_t(*at)]) ++at;
        return at;
    }
};
constexpr Ends ofName(" \t\n\v\f\r=/><\"'"), ofPlainText("\"'&\r");

void appendUtf8(char*& to, uint32_t c) {
    if (c < 0x80) {
        *to++ = char(c);
        return;
    }
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    *to++ = char((0xff00 >> (more + 1) & 0xff) | c >> 6 * more);
    for (int i = more - 1; i >= 0; --i) *to++ = char(0x80 | (c >> 6 * i & 0x3f));
}

// Reads what stands for another character; anything else stays as it is. A reference is never shorter than
// what it stands for, so that there is always room.
void decode(char*& from, char*& to) {
    static constexpr struct {
        const char* name;
        char value;
    } known[] = {{"&amp;", '&'}, {"&lt;", '<'}, {"&gt;", '>'}, {"&quot;", '"'}, {"&apos;", '\''}};
    for (const auto& entity : known)
        if (const size_t length = std::strlen(entity.name); !std::strncmp(from, entity.name, length)) {
            *to++ = entity.value;
            from += length;
            return;
        }
    if (from[1] == '#') {
        const bool hex = from[2] == 'x';
        char* end;
        const unsigned long c = std::strtoul(from + 2 + hex, &end, hex ? 16 : 10);
        if (*end == ';' && c > 0 && c < 0x110000) {
            appendUtf8(to, uint32_t(c));
            from = end + 1;
            return;
        }
    }
    *to++ = *from++;
}

// Ends the value at its closing quote and returns what follows; null without one.
char* value(char* at, char quote) {
    char* to = at = ofPlainText.find(at);
    while (*at && *at != quote) {
        if (*at == '&')
            decode(at, to);
        else if (*at == '\r')
            *to++ = '\n', at += at[1] == '\n' ? 2 : 1;
        else
            *to++ = *at++;
    }
    if (!*at) return nullptr;
    *to = 0;
    return at + 1;
}

}  // namespace

DataFile::DataFile(std::string bytes) : m_bytes(std::move(bytes)) {
    // Enough for all, so that they stay where they are.
    m_elements.reserve(size_t(std::count(m_bytes.begin(), m_bytes.end(), '<')));
    m_attributes.reserve(size_t(std::count(m_bytes.begin(), m_bytes.end(), '=')));
    if (const char* error = parse()) {
        m_error = error;
        m_elements.clear();
    }
    m_open = {};
}

const char* DataFile::parse() {
    char* at = m_bytes.data();
    while ((at = std::strchr(at, '<'))) {
        ++at;
        auto passOver = [&](const char* end) {
            at = std::strstr(at, end);
            if (at) at += std::strlen(end);
            return at != nullptr;
        };
        if (*at == '?') {
            if (!passOver("?>")) return "a declaration doesn't end";
        } else if (!std::strncmp(at, "!--", 3)) {
            if (!passOver("-->")) return "a comment doesn't end";
        } else if (!std::strncmp(at, "![CDATA[", 8)) {
            if (!passOver("]]>")) return "a text doesn't end";
        } else if (*at == '!') {
            if (!passOver(">")) return "a declaration doesn't end";
        } else if (*at == '/') {
            const char* name = m_open.empty() ? "" : m_open.back().element->name;
            const size_t length = std::strlen(name);
            if (!length || std::strncmp(++at, name, length)) return "an element ends that hasn't begun";
            at = skipBlanks(at + length);
            if (*at++ != '>') return "an element ends that hasn't begun";
            m_open.pop_back();
        } else if (!(at = element(at))) {
            return "an element is damaged";
        }
    }
    if (!m_open.empty()) return "an element doesn't end";
    return m_elements.capacity() ? nullptr : "there is nothing in it";
}

char* DataFile::element(char* at) {
    char* const name = at;
    at = ofName.find(at);
    if (at == name) return nullptr;
    char* const end = at;
    const Attribute* attributes = m_attributes.data() + m_attributes.size();
    for (;;) {
        at = skipBlanks(at);
        if (*at == '>' || (*at == '/' && at[1] == '>')) break;
        char* const attribute = at;
        char* const stop = ofName.find(at);
        at = skipBlanks(stop);
        if (stop == attribute || *at != '=') return nullptr;
        at = skipBlanks(at + 1);
        if (*at != '"' && *at != '\'') return nullptr;
        char* const text = at + 1;
        if (!(at = value(text, *at))) return nullptr;
        *stop = 0;
        m_attributes.push_back({attribute, text});
    }
    const bool closed = *at == '/';
    *end = 0;  // only now: it may have been the closing bracket

    Element* added =
        &m_elements.emplace_back(Element{name, attributes, m_attributes.data() + m_attributes.size()});
    if (!m_open.empty()) {
        Open& parent = m_open.back();
        (parent.lastChild ? parent.lastChild->next : parent.element->child) = added;
        parent.lastChild = added;
    }
    if (!closed) m_open.push_back({added, nullptr});
    return at + 1 + closed;
}
