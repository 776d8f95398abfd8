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

    // Builds the whole frame. False if the file can't be read or its layout has no name.
    bool load(const std::string& path);
    // Whether the frame's own folder is searched for a file before the folder of all layouts, or after it.
    enum SearchOrder { OwnFolderFirst, OwnFolderLast };
    // Adds the controls of another file. Does nothing if the file is missing.
    void addFile(D_Canvas& canvas, const std::string& file, SearchOrder order);

private:
    // An element that may contain others, while its control is being built.
    struct Box;

    void addBase(const std::string& file);
    void readHeader(const Row& layout, bool inherited);
    Box rootBox(const Row& layout) const;

    // These add the controls inside an element to its canvas. `addFile` takes them from another file, in
    // place of `box.element`.
    void addChildren(D_Canvas& canvas, Box box);
    void addFile(D_Canvas& canvas, const std::string& file, SearchOrder order, Box box);
    void append(D_Canvas& canvas, D_Control* child, const std::string& name);
    void repeat(const Row& cell, D_Canvas& canvas, float step, const Box& box);

    // `build` finds out an element's size and place, lets `make` create the control with all that it
    // contains, and sets the attributes that all controls have. Both return null for an unknown element.
    D_Control* build(const Row& element, const Box& parent);
    D_Control* make(const Box& box);
    D_Control* makeListBox(const Box& box);

    D_Frame& m_frame;
    // The layout's "mood": the group of screens whose colours its pictures have. If the layout has none, the
    // mood of the nearest inherited layout that has one.
    std::string m_mood;
    int m_ownHeight = 0;     // height by `OwnH` of the layout, or else of an inherited one; 0: none
    float m_extraWidth = 0;  // how many pixels the window is wider than in its file (ExtraWidth.h)
};
