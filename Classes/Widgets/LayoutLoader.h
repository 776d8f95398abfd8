// Turns layout files into controls.
#pragma once

#include <string>

class D_Canvas;
class D_Control;
class D_Frame;
namespace tinyxml2 {
class XMLElement;
}

class LayoutLoader {
public:
    explicit LayoutLoader(D_Frame& frame) : m_frame(frame) {}

    bool load(const std::string& path);
    // Adds the controls of another file, looked up in the frame's folder first.
    void addFile(D_Canvas& canvas, const std::string& file, bool ownFolderFirst);

private:
    void base(const std::string& file);
    void header(const tinyxml2::XMLElement& layout, bool inherited);
    void children(const tinyxml2::XMLElement& parent, D_Canvas& canvas, float width, float height);
    D_Control* control(const tinyxml2::XMLElement& element, float parentWidth, float parentHeight);
    D_Control* make(const tinyxml2::XMLElement& element, float width, float height);

    D_Frame& m_frame;
};
