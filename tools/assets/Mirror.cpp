#include "tools/assets/Mirror.h"

#include <tinyxml2.h>

#include <cstdio>
#include <string_view>

namespace {

using Element = tinyxml2::XMLElement;

std::string_view attribute(const Element& element, const char* name) {
    const char* value = element.Attribute(name);
    return value ? value : "";
}

bool pointsSomewhere(const Element& element) {
    for (const char* picture : {"/back.png", "/forward.png", "/first.png", "/last.png", "/arrow_right.png",
                                "/becomes.png", "/speaker.png", "/listen.png"})
        if (attribute(element, "Image").find(picture) != std::string_view::npos) return true;
    return false;
}

void rename(Element& element, const char* from, const char* to) {
    const std::string value(element.Attribute(from) ? element.Attribute(from) : "0");
    element.DeleteAttribute(from);
    element.SetAttribute(to, value.c_str());
}

// Mirrors the area in which the element takes touches. It may be smaller or larger than the element.
void mirrorTouch(Element& element) {
    int x, y, width, height;
    if (std::sscanf(std::string(attribute(element, "RectTouch")).c_str(), "%d,%d,%d,%d", &x, &y, &width,
                    &height) != 4)
        return;
    const std::string rest =
        "," + std::to_string(y) + "," + std::to_string(width) + "," + std::to_string(height);
    element.SetAttribute("RectTouch", (std::to_string(element.IntAttribute("W") - x - width) + rest).c_str());
}

// A number in two colours, such as "3/5", is in two labels that touch each other. It is read from left to
// right in all languages. Returns the second label, or null if this isn't such a number.
Element* restOfNumber(Element& element) {
    constexpr int gap = 2;
    Element* next = element.NextSiblingElement();
    if (!next || attribute(element, "TextAlignment") != "2" || attribute(*next, "TextAlignment") != "0")
        return nullptr;
    for (const Element* label : {&element, next})
        if (std::string_view(label->Name()) != "Label" || !label->Attribute("W") || label->Attribute("Right"))
            return nullptr;
    const int distance = next->IntAttribute("X") - element.IntAttribute("X") - element.IntAttribute("W");
    return distance >= 0 && distance <= gap ? next : nullptr;
}

// Moves both labels to the other side, without changing their order.
void mirrorNumber(Element& first, Element& rest) {
    const int begin = first.IntAttribute("X"), end = rest.IntAttribute("X") + rest.IntAttribute("W");
    for (Element* label : {&first, &rest}) {
        label->SetAttribute("Right", begin + end - label->IntAttribute("X") - label->IntAttribute("W"));
        label->DeleteAttribute("X");
    }
}

void mirror(Element& element);
void mirrorChildren(Element& element) {
    for (auto e = element.FirstChildElement(); e; e = e->NextSiblingElement()) {
        if (Element* rest = restOfNumber(*e)) {
            mirrorNumber(*e, *rest);
            e = rest;
        } else {
            mirror(*e);
        }
    }
}

void mirror(Element& element) {
    if (attribute(element, "Mirror") == "0") return;
    if (attribute(element, "Mirror") == "inside") return mirrorChildren(element);
    constexpr int horizontally = 1;
    if (element.Attribute("Right")) {
        element.DeleteAttribute("X");
        rename(element, "Right", "X");
    } else if (element.Attribute("R_Right")) {
        rename(element, "R_Right", "R_X");
    } else if (element.Attribute("R_X")) {
        rename(element, "R_X", "R_Right");
    } else if (!(element.IntAttribute("Center") & horizontally)) {
        rename(element, "X", "Right");
    }
    if (element.Attribute("Side")) element.SetAttribute("Side", 1 - element.DoubleAttribute("Side"));
    if (pointsSomewhere(element)) element.SetAttribute("Rotation", 180);
    if (attribute(element, "Mirror") == "picture") element.SetAttribute("RotationY", 180);
    if (std::string_view(element.Name()) == "ListBox")
        element.SetAttribute("HFillOrder", 1 - element.IntAttribute("HFillOrder"));
    if (std::string_view(element.Name()).starts_with("Progress")) {
        enum { FromRight = 1, FromLeft = 3 };
        const int direction = element.IntAttribute("Direction", FromLeft);
        if (direction == FromRight || direction == FromLeft)
            element.SetAttribute("Direction", FromLeft + FromRight - direction);
    }
    if (element.Attribute("TextAlignment"))
        element.SetAttribute("TextAlignment", 2 - element.IntAttribute("TextAlignment"));
    if (element.Attribute("W")) mirrorTouch(element);
    // The camera's cut-out is at the same side of the phone in all languages.
    enum { Nowhere, OnTheLeft, OnTheRight };
    if (const int cutout = element.IntAttribute("Ipx"); cutout == OnTheLeft || cutout == OnTheRight)
        element.SetAttribute("Ipx", OnTheLeft + OnTheRight - cutout);
    mirrorChildren(element);
}

void turnBack(Element& element);
void turnChildrenBack(Element& element) {
    for (auto e = element.FirstChildElement(); e; e = e->NextSiblingElement()) turnBack(*e);
}

void turnBack(Element& element) {
    // 360 degrees and not 0, which would leave the arrow as it is.
    if (pointsSomewhere(element) && attribute(element, "Mirror") != "0")
        element.SetAttribute("Rotation", 360);
    if (attribute(element, "Mirror") == "picture") element.SetAttribute("RotationY", 360);
    turnChildrenBack(element);
}

std::string changed(const std::string& layout, void (*change)(Element&)) {
    tinyxml2::XMLDocument document;
    document.Parse(layout.data(), layout.size());
    if (!document.RootElement()) return layout;
    change(*document.RootElement());
    tinyxml2::XMLPrinter printer(nullptr, true);
    document.Print(&printer);
    return printer.CStr();
}

}  // namespace

std::string mirrored(const std::string& layout) { return changed(layout, mirrorChildren); }
std::string turnedBack(const std::string& layout) { return changed(layout, turnChildrenBack); }
