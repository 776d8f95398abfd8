#include "Classes/UI/Base/ReadAhead.h"

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/render/Texture.h"

namespace {

void preload(const Picture& picture) {
    if (picture.kind == ImgFile && !picture.name.empty()) engine::TextureCache::preload(picture.name);
}

// Preloads the pictures of a control and of what is visible in it.
void preloadTree(engine::Node* node) {
    if (auto* control = dynamic_cast<D_Control*>(node))
        preload({control->GetBackgoundImgType(), control->GetBackgroundFile()});
    if (auto* image = dynamic_cast<D_Image*>(node)) preload(image->GetImage());
    if (auto* list = dynamic_cast<D_ListBox*>(node); list && list->GetTemplate())
        preloadTree(list->GetTemplate());
    for (engine::Node* child : node->children()) preloadTree(child);
}

}  // namespace

// Hidden canvases have no child nodes, but `controls` still lists them.
void readAhead(const D_Canvas& part) {
    preload({part.GetBackgoundImgType(), part.GetBackgroundFile()});
    for (D_Control* control : part.controls())
        if (auto* inner = dynamic_cast<const D_Canvas*>(control))
            readAhead(*inner);
        else
            preloadTree(control);
}

void readAhead(BaseFrame* screen) {
    screen->IsPopFrame();  // creates the layout
    if (screen->layout()) preloadTree(screen->layout()->GetRoot());
}
