// The controls of a screen: a tree under a root canvas, found by dotted path.
#pragma once

#include <memory>
#include <vector>

#include "Classes/Widgets/D_Canvas.h"

namespace engine {
class Layer;
}
class D_Scale9Sprite;

class D_Frame {
public:
    // Null when the file can't be read or has no name.
    static D_Frame* createWithFile(const std::string& path);
    explicit D_Frame(const std::string& name, float width = 0, float height = 0);
    virtual ~D_Frame();

    const std::string& GetName() const { return m_name; }
    const std::string& GetFile() const { return m_path; }    // path of its layout file
    const std::string& GetSheet() const { return m_sheet; }  // file of its sprite sheet, or empty
    D_Canvas* GetRoot() const { return m_root; }             // never null

    // These act on the outermost canvas: see D_Canvas.h.
    D_Control* GetControl(const std::string& path) const { return m_root->GetControl(path); }
    template <class T = D_Control>
    T* Find(const std::string& path) const {
        return m_root->Find<T>(path);
    }
    bool Append(D_Control* control, const std::string& name);
    void RemoveControl(D_Control* control) { m_root->RemoveControl(control); }
    void RemoveControl(const std::string& name) { m_root->RemoveControl(name); }
    D_Canvas::Controls::const_iterator ControlBegin() const { return m_root->ControlBegin(); }
    D_Canvas::Controls::const_iterator ControlEnd() const { return m_root->ControlEnd(); }

    void SetSize(int width, int height);
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    void SetPosition(engine::Point position);
    void SetPosition(float x, float y) { SetPosition({x, y}); }
    void Center();  // moves the frame to the middle of the window
    void ZOrder(int z);
    void SetLayer(engine::Layer* layer);  // before this call, the frame is on the layer of `D_UI`
    // Puts the frame on its layer, in front of others with the same Z order, or takes it off.
    void SetVisible(bool visible);
    bool IsVisible() const { return m_visible; }
    void SetEvtPriority(int priority) { m_root->SetEvtPriority(priority - D_Control::RootComesFirstBy); }
    // Returns the priority of the outermost canvas: less by `RootComesFirstBy` than what was set.
    int GetEvtPriority() const { return m_root->GetEvtPriority(); }
    void SetEnabled(bool enabled);
    // `inherited`: whether the background comes from an inherited layout.
    void SetBackground(D_CtrlImgType kind, const std::string& file, bool inherited = false);
    void ShowBackground(bool show);
    bool IsPop() const { return m_pop; }  // a pop frame: see `BaseFrame::IsPopFrame`

    // Whether one of the outermost controls comes from a layout that this one inherits.
    bool IsInheritCtrl(const std::string& name) const;
    bool IsInheritCtrl(const D_Control* control) const;

    // Writes the layout to a file; an empty path means the frame's own one. `relative` writes sizes as parts
    // of the parent, `compact` leaves out line breaks.
    bool Export(const std::string& path, bool relative, bool compact) const;

private:
    friend class LayoutLoader;
    friend class LayoutExporter;
    friend class D_LayoutSwitch;

    // A layout that this one inherits, and the outermost controls that come from it.
    struct T_Inherit {
        std::string file;
        std::vector<engine::Weak<D_Control>> controls;
    };

    std::string m_name, m_path, m_sheet;
    std::string m_folder;  // folder of the layout file; ends in "/"
    engine::Ptr<D_Canvas> m_root;
    engine::Weak<engine::Layer> m_layer;
    bool m_visible = false, m_pop = false, m_enabled = true;
    bool m_rightToLeft = false;  // laid out for Arabic
    int m_width = 0, m_height = 0;
    uint8_t m_relative = 0;  // bits `RelWidth` and `RelHeight`: which sizes are parts of the screen's
    Picture m_background;
    bool m_backgroundInherited = false, m_showBackground = true;
    engine::Ptr<D_Scale9Sprite> m_backgroundSprite;
    std::vector<T_Inherit> m_bases;
};
