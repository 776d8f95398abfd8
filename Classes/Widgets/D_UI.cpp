#include "Classes/Widgets/D_UI.h"

#include <algorithm>

#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/LastTap.h"
#include "engine/render/Image.h"
#include "engine/render/SheetCache.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"

using namespace engine;

namespace {
constexpr int layerZ = 990;
constexpr Size design{1024, 768};  // the window for which layouts are drawn
}  // namespace

D_UI* D_UI::Instance() {
    // Never destroyed, since the frames of screens still call it when the program ends.
    static auto* ui = new D_UI;
    return ui;
}

D_UI::D_UI() { measure(); }

void D_UI::measure() {
    Size window = GetScreenSize();
    m_scale = std::min(window.height / design.height, window.width / design.width);
}

bool D_UI::Init(Node* scene) {
    if (!scene) return false;
    measure();
    m_layer = Layer::create();
    scene->addChild(m_layer, layerZ);
    LastTap::watch();
    return true;
}

Size D_UI::GetScreenSize() const { return Director::winSize(); }

void D_UI::SetScreenOffset(int left, int right) {
    m_offsetLeft = left;
    m_offsetRight = right;
    if (screenOffsetChanged) screenOffsetChanged(left, right);
}

D_Frame* D_UI::LoadFrame(const std::string& file, const std::string& key) {
    if (!key.empty() && GetFrame(key)) return nullptr;
    g_bUiInit = true;  // the frame's pictures are loaded when it is shown
    D_Frame* frame = D_Frame::createWithFile(file);
    g_bUiInit = false;
    if (frame) m_frames[key.empty() ? frame->GetName() : key] = frame;
    return frame;
}

D_Frame* D_UI::CreateFrame(const std::string& name, float width, float height) {
    if (!m_layer || GetFrame(name)) return nullptr;
    return m_frames[name] = new D_Frame(name, width, height);
}

D_Frame* D_UI::GetFrame(const std::string& name) const {
    auto at = m_frames.find(name);
    return at == m_frames.end() ? nullptr : at->second;
}

bool D_UI::DestoryFrame(D_Frame* frame) {
    if (!frame) return false;
    delete frame;
    return true;
}

void D_UI::forget(const D_Frame* frame) {
    std::erase_if(m_frames, [frame](const auto& entry) { return entry.second == frame; });
}

bool D_UI::ExportFrame(const std::string& name, const std::string& path, bool relative, bool compact) const {
    D_Frame* frame = GetFrame(name);
    return frame && frame->Export(path, relative, compact);
}

void D_UI::AddSpriteFramesWithFile(const std::string& sheet) { SheetCache::add(sheet); }

// The weights of red and blue are interchanged. It has to stay so, as all devices do the same.
void D_UI::SetGray(Image& image) {
    const int bytesPerPixel = image.hasAlpha() ? 4 : 3;
    uint8_t* pixel = image.pixels();
    for (int i = image.getWidth() * image.getHeight(); i > 0; --i, pixel += bytesPerPixel)
        pixel[0] = pixel[1] = pixel[2] = uint8_t(0.1 * pixel[0] + 0.6 * pixel[1] + 0.3 * pixel[2]);
}
