// The layer that contains most screens, their frames by name, and the scale from units of layouts to pixels.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

namespace engine {
class Image;
class Layer;
class Node;
}  // namespace engine
class D_Frame;

class D_UI {
public:
    static D_UI* Instance();

    // Called when the game starts: adds the layer for screens to the scene. False without a scene.
    bool Init(engine::Node* scene);
    engine::Layer* GetLayer() const { return m_layer; }  // null before `Init`

    engine::Size GetScreenSize() const;  // size of the window, in pixels
    // Pixels for each unit of the layouts, which are drawn for 1024 x 768.
    float GetScale() const { return m_scale; }

    // How many pixels a camera cut-out takes at the left and at the right. Calls `screenOffsetChanged`.
    void SetScreenOffset(int left, int right);
    int GetScreenOffsetL() const { return m_offsetLeft; }
    int GetScreenOffsetR() const { return m_offsetRight; }
    std::function<void(int left, int right)> screenOffsetChanged;

    // Where layout files are; ends in "/".
    const std::string& GetLayoutFolder() const { return m_layoutFolder; }
    void SetLayoutFolder(const std::string& folder) { m_layoutFolder = folder; }

    // Builds a frame from a layout file, for the caller to delete. Null if the key is taken or the file can't
    // be read. Without a key, the frame is stored by the layout's own name, even if that is taken.
    D_Frame* LoadFrame(const std::string& file, const std::string& key = {});
    // Creates an empty frame, for the caller to delete. Null before `Init`, or if the name is taken.
    D_Frame* CreateFrame(const std::string& name, float width, float height);
    D_Frame* GetFrame(const std::string& name) const;  // null if no frame has this name
    // Delete a frame. False if there is none.
    bool DestoryFrame(D_Frame* frame);
    bool DestoryFrame(const std::string& name) { return DestoryFrame(GetFrame(name)); }
    // Writes a frame to a layout file (`D_Frame::Export`). False if there is none, or on a failure.
    bool ExportFrame(const std::string& name, const std::string& path, bool relative, bool compact) const;

    void AddSpriteFramesWithFile(const std::string& sheet);
    static void SetGray(engine::Image& image);  // takes the colours out of its pixels

private:
    friend class D_Frame;  // a frame calls `forget` when it is deleted
    D_UI();
    void measure();  // computes the scale for the present window
    void forget(const D_Frame* frame);

    engine::Ptr<engine::Layer> m_layer;
    std::map<std::string, D_Frame*> m_frames;
    std::string m_layoutFolder;
    float m_scale = 1;
    int m_offsetLeft = 0, m_offsetRight = 0;
};

// Converts a length in units of layouts to pixels.
inline float uiScaled(float length) { return length * D_UI::Instance()->GetScale(); }
