// Turns layout files into controls.
#pragma once

#include <string>

#include "Classes/Data/Row.h"

class D_Canvas;
class D_Control;
class D_Frame;

// Values of the attribute "Touch": whether a control also takes touches beyond the canvases around it.
enum Touchable { TouchableWhereSeen = 1, TouchableEverywhere = 2 };

class LayoutLoader {
public:
    explicit LayoutLoader(D_Frame& frame) : m_frame(frame) {}

    bool load(const std::string& path);  // false if the file can't be read or has no name
    // Whether the frame's own folder is searched for a file before the folder of all layouts, or after it.
    enum SearchOrder { OwnFolderFirst, OwnFolderLast };
    // Adds the controls of another file.
    void addFile(D_Canvas& canvas, const std::string& file, SearchOrder order);

private:
    void base(const std::string& file);              // adds the controls of an inherited layout
    void header(const Row& layout, bool inherited);  // reads size, background and kind of the layout
    // Adds the controls that `parent` contains. `width` and `height`, here and below, are the size of the
    // canvas, in pixels.
    void children(const Row& parent, D_Canvas& canvas, float width, float height);
    void append(D_Canvas& canvas, D_Control* child, const std::string& name);
    // Adds further cells like `element`, the last of a row, each `step` pixels after the other, while they
    // fit.
    void repeat(const Row& element, D_Canvas& canvas, float step, float width, float height);
    // Makes a control, with its position and the attributes that all kinds have. Null for an unknown kind.
    D_Control* control(const Row& element, float parentWidth, float parentHeight);
    D_Control* make(const Row& element, float width, float height);
    D_Control* makeListBox(const Row& element, float width, float height);

    D_Frame& m_frame;
    // The layout's "mood": the group of screens whose colours its pictures have. If the layout has none, the
    // mood of the nearest inherited layout that has one.
    std::string m_mood;
    int m_height = 0;  // height by `OwnH` of the layout, or else of an inherited one; 0: none
    // How many pixels the canvas whose controls are being built is wider than in its file.
    float m_extra = 0;
    bool m_inButton = false;
    Row m_parent;  // the element whose children are being read
};
