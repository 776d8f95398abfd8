// The attributes of an element of a layout file, converted to sizes, pictures and colours.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Classes/Data/Row.h"
#include "Classes/Widgets/Picture.h"
#include "engine/base/Color.h"
#include "engine/base/Geometry.h"

class LayoutAttributes {
public:
    // Pictures of which windows consist get the colours of `mood`, a group of screens (docs/ui.md). If `mood`
    // is empty, the pictures keep their own colours.
    explicit LayoutAttributes(const Row& element, std::string_view mood = {})
        : m_element(element), m_mood(mood) {}

    // A missing attribute is an empty text or 0.
    bool has(const char* name) const { return m_element.has(name); }
    std::string text(const char* name) const { return m_element.text(name); }
    int integer(const char* name) const { return m_element.i32(name); }
    double real(const char* name) const { return m_element.f64(name); }
    // Converts a length in units of layouts to pixels.
    float length(const char* name) const;

    // These return nothing if the attribute is missing or has another format.
    std::optional<Picture> picture(const char* name) const;       // "{kind,file}"
    std::optional<engine::Color3> color(const char* name) const;  // "red,green,blue"
    std::optional<engine::Rect> rect(const char* name) const;     // "x,y,width,height", converted to pixels
    std::vector<Picture> pictures(const char* name) const;        // "{kind,file};{kind,file};…"
    Picture pictureOrFile(const char* name) const;                // "{kind,file}", or a file name alone

    // Returns the parts between the separators: at least one, which may be empty.
    static std::vector<std::string> SplitStr(const std::string& text, char separator);
    // Returns the two parts inside the first braces: "{first,second}".
    static std::optional<std::pair<std::string, std::string>> SplitWithForm(const std::string& text);

private:
    std::optional<Picture> toPicture(const std::string& text) const;
    std::string inMood(const std::string& file) const;

    Row m_element;
    std::string_view m_mood;
};
