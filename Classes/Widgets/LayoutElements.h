// Makes controls that contain no others: buttons, texts, pictures and bars.
#pragma once

#include <string_view>

class D_Control;
class LayoutAttributes;

// `element` is the name of the layout's element, such as "Label". Returns null for an unknown element, and
// for one that can contain others. Sets only what is particular to this kind of control.
D_Control* createElement(std::string_view element, const LayoutAttributes& a, float width, float height);
