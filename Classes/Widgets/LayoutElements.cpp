#include "Classes/Widgets/LayoutElements.h"

#include <cstdlib>
#include <map>

#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Button.h"
#include "Classes/Widgets/D_CheckBox.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_LabelBMP.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_ResImage.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/LayoutAttributes.h"

using namespace engine;

namespace {

D_Control* makeButton(const LayoutAttributes& a, float width, float height) {
    auto* button = makeControl<D_Button>(width, height, a.text("Text"));
    if (!a.text("NormalImg").empty()) button->SetNormalImg(a.text("NormalImg"));
    if (!a.text("DisableImg").empty()) button->SetDisabledImg(a.text("DisableImg"));
    return button;
}

D_Control* makeLabel(const LayoutAttributes& a, float width, float height) {
    auto* label = makeControl<D_Label>(width, height);
    const bool isBitmap = a.has("BmpFont");
    if (isBitmap) label->SetBmpFont(a.text("BmpFont"));
    // Adjusts the letters' size to the present language.
    const float adjustment = isBitmap ? float(g_FontFixed) : 0;
    if (a.has("R_FSize"))
        label->SetFontSize(float(height * a.real("R_FSize")) + uiScaled(adjustment));
    else
        label->SetFontSize(uiScaled(float(a.real("FSize")) + adjustment));
    if (a.has("TextAlignment")) label->SetHorizontalAlignment(D_TextAlignmentH(a.integer("TextAlignment")));
    if (a.has("VTextAlignment")) label->SetVerticalAlignment(D_TextAlignmentV(a.integer("VTextAlignment")));
    label->SetMultline(a.integer("Multline") > 0);
    label->SetVerbatim(a.integer("Verbatim") > 0);
    if (const auto color = a.color("Color")) label->SetColor(*color);
    label->SetText(a.text("Text"));
    return label;
}

D_Control* makeLabelBMP(const LayoutAttributes& a, float width, float height) {
    auto* label = makeControl<D_LabelBMP>(width, height, a.text("File"));
    label->SetText(a.text("Text"));
    return label;
}

D_Control* makeEditBox(const LayoutAttributes& a, float width, float height) {
    Point margin;
    if (const auto padding = LayoutAttributes::SplitWithForm(a.text("Padding"))) {
        const auto pixels = [](const std::string& units) {
            return float(int(uiScaled(float(std::atoi(units.c_str())))));
        };
        margin = {pixels(padding->first), pixels(padding->second)};
    }
    auto* box = makeControl<D_EditBox>(width, height, margin.x, margin.y, a.length("FSize"),
                                       a.integer("Password") == 1);
    box->SetNumberOnly(a.integer("IsNum") == 1);
    if (const auto color = a.color("Color")) box->SetColor(*color);
    box->setEnterButton(a.text("Enter"));
    return box;
}

D_Control* makeImage(const LayoutAttributes& a, float width, float height) {
    auto* image = makeControl<D_Image>(width, height);
    if (a.has("SizeMode")) image->SetSizeMode(D_ImgSizeMode(a.integer("SizeMode")));
    if (a.has("Image")) {
        const Picture picture = a.pictureOrFile("Image");
        image->SetImage(picture.kind, picture.name);
    }
    for (const Picture& frame : a.pictures("Anim")) image->AppendAnimFrame(frame.kind, frame.name);
    image->SetAnimDelay(float(a.real("AnimDaly")));
    return image;
}

D_Control* makeTimerImage(const LayoutAttributes& a, float width, float height) {
    auto* timer = makeControl<D_TimerImage>(width, height, a.integer("TimerType"));
    const Picture picture = a.pictureOrFile("Image");
    timer->SetImage(picture.kind, picture.name);
    return timer;
}

D_Control* makeProgress(const LayoutAttributes& a, float width, float height) {
    auto* bar = makeControl<D_Progress>(width, height);
    if (a.has("Direction")) bar->SetDirection(D_ProgressDir(a.integer("Direction")));
    bar->SetInsideDist(float(a.real("InsideDist")));
    for (const Picture& layer : a.pictures("ProgressImage")) bar->AppendContent(layer.kind, layer.name);
    bar->SetMaximum(a.integer("MaxValue"));
    bar->SetContentValue(a.integer("CurValue"));
    return bar;
}

D_Control* makeProgressEx(const LayoutAttributes& a, float width, float height) {
    auto* bar = makeControl<D_ProgressEx>(width, height);
    if (a.has("Direction")) bar->SetDirection(D_ProgressDir(a.integer("Direction")));
    const Picture fill = a.pictureOrFile("ProgressImage"), back = a.pictureOrFile("ProgressBackground");
    bar->SetContentImage(fill.kind, fill.name);
    bar->SetProBackground(back.kind, back.name);
    if (a.has("MaxValue")) bar->SetMaximum(a.integer("MaxValue"));
    bar->SetContentValue(a.integer("CurValue"));
    return bar;
}

D_Control* makeCheckBox(const LayoutAttributes& a, float width, float height) {
    auto* box = makeControl<D_CheckBox>(width, height);
    // The filler's size is given in pixels, also in scaled windows, or as a part of the box.
    const auto side = [&](const char* pixels, const char* part, float ofBox) {
        return a.has(pixels) ? a.integer(pixels) : int(ofBox * a.real(part) + 0.5);
    };
    if (const auto filler = a.picture("Filler"))
        box->SetFiller(filler->kind, filler->name, side("Filler_W", "FillerR_W", width),
                       side("Filler_H", "FillerR_H", height));
    return box;
}

D_Control* makeResImage(const LayoutAttributes& a, float width, float height) {
    auto* image = makeControl<D_ResImage>(width, height);
    image->SetResID(a.integer("ResID"));
    return image;
}

}  // namespace

D_Control* createElement(std::string_view element, const LayoutAttributes& a, float width, float height) {
    using Maker = D_Control* (*)(const LayoutAttributes&, float, float);
    static const std::map<std::string_view, Maker> makers = {
        {"Button", makeButton},     {"Label", makeLabel},           {"LabelBMP", makeLabelBMP},
        {"EditBox", makeEditBox},   {"Image", makeImage},           {"TimerImage", makeTimerImage},
        {"Progress", makeProgress}, {"ProgressEx", makeProgressEx}, {"CheckBox", makeCheckBox},
        {"ResImage", makeResImage},
    };
    const auto maker = makers.find(element);
    return maker == makers.end() ? nullptr : maker->second(a, width, height);
}
