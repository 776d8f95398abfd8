// Writes a frame back as a layout file. Sizes are written in pixels, so that the file gives the same frame
// only in a window of 1024 x 768, where a unit of layouts is a pixel. Some attributes are lost, such as the
// texts of buttons.
#include "Classes/Widgets/D_CheckBox.h"
#include "Classes/Widgets/D_Custom.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_LabelBMP.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_ResImage.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "Classes/Widgets/D_ScrollViewEx.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/LayoutLoader.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"

using namespace engine;

namespace {

// Returns the name of the layout element for a kind of control, or null if layouts can't contain it.
const char* elementOf(D_CtrlType type) {
    switch (type) {
        case CtrlPlain: return nullptr;
        case CtrlButton: return "Button";
        case CtrlEditBox: return "EditBox";
        case CtrlLabel: return "Label";
        case CtrlProgress: return "Progress";
        case CtrlImage: return "Image";
        case CtrlCanvas: return "Canvas";
        case CtrlListBox: return "ListBox";
        case CtrlLabelBMP: return "LabelBMP";
        case CtrlCheckBox: return "CheckBox";
        case CtrlTimerImage: return "TimerImage";
        case CtrlProgressEx: return "ProgressEx";
        case CtrlScrollView: return "ScrollView";
        case CtrlScrollViewEx: return "ScrollViewEx";
        case CtrlCustom: return "Custom";
        case CtrlResImage: return "ResImage";
    }
    return nullptr;
}

Size sizeOf(const D_Control& control) { return {float(control.Width()), float(control.Height())}; }

}  // namespace

class LayoutExporter {
public:
    // `relative`: writes all positions and sizes as parts of the parent's size. `compact`: without line
    // breaks.
    LayoutExporter(const D_Frame& frame, bool relative, bool compact)
        : m_frame(frame), m_allRelative(relative), m_out(nullptr, compact) {}

    std::string write() {
        m_out.PushHeader(false, true);
        m_out.OpenElement("Layout");
        put("Name", m_frame.m_name);
        const Size frame{float(m_frame.m_width), float(m_frame.m_height)};
        if (!m_frame.m_bases.empty()) {
            put("Inherit", m_frame.m_bases[0].file);
        } else {
            const Size screen = D_UI::Instance()->GetScreenSize();
            const bool isWidthPart = m_frame.m_relative & Geometry::RelWidth,
                       isHeightPart = m_frame.m_relative & Geometry::RelHeight;
            length("W", "R_W", isWidthPart, frame.width, screen.width);
            length("H", "R_H", isHeightPart, frame.height, screen.height);
        }
        if (!m_frame.m_sheet.empty()) put("res", m_frame.m_sheet);
        if (!m_frame.m_background.empty() && !m_frame.m_backgroundInherited)
            put("Background", m_frame.m_background);
        if (m_frame.m_pop) put("IsPop", 1);
        for (D_Control* child : m_frame.m_root->controls())
            if (!m_frame.IsInheritCtrl(child)) control(child, frame);
        m_out.CloseElement();
        return m_out.CStr();
    }

private:
    using Geometry = D_Control::Geometry;

    // --- Values of attributes

    void put(const char* name, const std::string& value) { m_out.PushAttribute(name, value.c_str()); }
    void put(const char* name, int value) { m_out.PushAttribute(name, value); }
    void put(const char* name, const Picture& p) { put(name, formatText("{%d,%s}", int(p.kind), p.name)); }
    void put(const char* name, Color3 c) { put(name, formatText("%d,%d,%d", c.r, c.g, c.b)); }
    // Writes which part of the parent's size `value` is. `partOfControl` does the same for a control's own
    // size, with more decimals.
    void partOfParent(const char* name, float value, float whole) {
        put(name, formatText("%.2f", whole != 0 ? value / whole : 0.f));
    }
    void partOfControl(const char* name, float value, int whole) {
        put(name, formatText("%f", whole > 0 ? value / float(whole) : 0.f));
    }
    // Writes a length under one of two names: in pixels, or as a part of the parent's length.
    void length(const char* inPixels, const char* asPart, bool isPart, float value, float whole) {
        if (m_allRelative || isPart)
            partOfParent(asPart, value, whole);
        else
            put(inPixels, int(value));
    }

    // --- Attributes that all controls have

    void geometry(D_Control* c, Size parent) {
        const Geometry& g = c->geometry;
        const auto isPart = [&](Geometry::Relative bit) { return bool(g.relative & bit); };
        const Size size = sizeOf(*c);
        const Point at = c->getPosition();
        const float right = parent.width - size.width - at.x, top = parent.height - size.height - at.y;
        if (m_allRelative || isPart(Geometry::RelX))
            partOfParent("R_X", at.x, parent.width);
        else if (isPart(Geometry::RelRight))
            partOfParent("R_Right", right, parent.width);
        else if (!(g.anchor & Geometry::FromRight))
            put("X", int(at.x));
        if (m_allRelative || isPart(Geometry::RelY))
            partOfParent("R_Y", at.y, parent.height);
        else if (isPart(Geometry::RelTop))
            partOfParent("R_Top", top, parent.height);
        else if (!(g.anchor & Geometry::FromTop))
            put("Y", int(at.y));
        length("W", "R_W", isPart(Geometry::RelWidth), size.width,
               g.fixed == Geometry::WidthByHeight ? parent.height : parent.width);
        length("H", "R_H", isPart(Geometry::RelHeight), size.height,
               g.fixed == Geometry::HeightByWidth ? parent.width : parent.height);
        if (!m_allRelative && g.anchor & Geometry::FromTop && !isPart(Geometry::RelTop)) put("Top", int(top));
        if (!m_allRelative && g.anchor & Geometry::FromRight && !isPart(Geometry::RelRight))
            put("Right", int(right));
    }

    void common(D_Control* c) {
        const Geometry& g = c->geometry;
        if (g.fixed) put("Fixed", g.fixed);
        if (c->IsTouchEnable())
            put("Touch", c->IsClipToAncestors() ? TouchableWhereSeen : TouchableEverywhere);
        if (c->saysFinal()) put("Final", 1);
        if (c->IsToggle()) put("Toggle", 1);
        if (!c->IsZoomEnable()) put("Zoom", 0);
        Picture background{c->GetBackgoundImgType(), c->GetBackgroundFile()};
        if (!background.empty()) put("Background", background);
        if (c->getTag() > 0) put("Tag", c->getTag());
        float x = c->getRotationX(), y = c->getRotationY();
        if (x != 0 && x == y)
            put("Rotation", formatText("%f", x));
        else if (x != 0)
            put("RotationX", formatText("%f", x));
        else if (y != 0)
            put("RotationY", formatText("%f", y));
        if (c->getZ()) put("zOrder", c->getZ());
        if (g.center) put("Center", g.center);
        if (g.scale != 1) put("SC", formatText("%f", g.scale));
        Rect touch = c->getRectTouch();
        if (touch.size.width != 0 || touch.size.height != 0)
            put("RectTouch", formatText("%d,%d,%d,%d", int(touch.minX()), int(touch.minY()),
                                        int(touch.size.width), int(touch.size.height)));
        if (g.ipx) put("Ipx", g.ipx);
    }

    // --- Elements

    // `element` is the name of the element; null: the usual one for this kind of control.
    void control(D_Control* c, Size parent, const char* element = nullptr) {
        if (!element) element = elementOf(D_CtrlType(c->GetType()));
        if (!element) return;
        m_out.OpenElement(element);
        put("Name", c->GetName());
        geometry(c, parent);
        common(c);
        particular(c);
        m_out.CloseElement();
    }
    void children(const D_Canvas::Controls& controls, const D_Control& parent) {
        for (D_Control* child : controls) control(child, sizeOf(parent));
    }

    // --- Attributes of each kind of control

    // Writes the attributes of the first kind that fits: derived classes have to come before their bases.
    template <class... Kinds>
    void ownOf(D_Control* c) {
        const auto is = [&]<class Kind>(Kind* known) {
            if (known) own(*known);
            return known != nullptr;
        };
        (void)(is(dynamic_cast<Kinds*>(c)) || ...);
    }
    // A new kind of control needs an `own` function below, and its place in this list.
    void particular(D_Control* c) {
        ownOf<D_Label, D_EditBox, D_ResImage, D_Image, D_TimerImage, D_LabelBMP, D_ProgressEx, D_Progress,
              D_CheckBox, D_ListBox, D_ScrollView, D_ScrollViewEx, D_Custom, D_Canvas>(c);
    }

    void own(D_Label& label) {
        if (!label.GetText().empty()) put("Text", label.GetText());
        put("Color", label.GetColor());
        if (label.GetHorizontalAlignment() != AlignCenter)
            put("TextAlignment", label.GetHorizontalAlignment());
        if (label.GetVerticalAlignment() != AlignMiddle) put("VTextAlignment", label.GetVerticalAlignment());
        if (!label.GetBmpFont().empty()) put("BmpFont", label.GetBmpFont());
        if (label.IsMultline()) put("Multline", 1);
        if (label.IsVerbatim()) put("Verbatim", 1);
        if (m_allRelative)
            partOfControl("R_FSize", label.GetFontSize(), label.Height());
        else
            put("FSize", formatText("%f", label.GetFontSize()));
    }
    void own(D_EditBox& box) {
        Point margin = box.GetMargin();
        if (margin != Point{}) put("Padding", formatText("{%d,%d};", int(margin.x), int(margin.y)));
        put("Color", box.GetColor());
        if (box.GetFontSize() > 0) put("FSize", int(box.GetFontSize()));
        if (box.IsNumberOnly()) put("IsNum", 1);
        if (!box.getEnterButton().empty()) put("Enter", box.getEnterButton());
    }
    void own(D_ResImage& resource) { put("ResID", resource.GetResID()); }
    void own(D_Image& image) {
        if (!image.GetImage().empty()) put("Image", image.GetImage());
        put("SizeMode", image.GetSizeMode());
    }
    void own(D_TimerImage& timer) {
        if (!timer.GetImage().empty()) put("Image", timer.GetImage());
        put("TimerType", timer.GetTimerType());
    }
    void own(D_LabelBMP& bitmap) {
        put("Text", bitmap.GetText());
        put("File", bitmap.getFntFile());
    }
    void own(D_ProgressEx& bar) {
        if (!bar.GetProBackground().empty())
            put("ProgressBackground", Picture{ImgFile, bar.GetProBackground()});
        if (!bar.GetContentImage().empty()) put("ProgressImage", Picture{ImgFile, bar.GetContentImage()});
        values(bar.GetCurrentValue(), bar.GetMaximum(), bar.GetDirection());
    }
    void own(D_Progress& layered) {
        std::string pictures;
        for (const auto& layer : layered.layers())
            pictures += formatText("{%d,%s};", int(layer.picture.kind), layer.picture.name);
        put("ProgressImage", pictures);
        values(layered.GetCurrentValue(), layered.GetMaximum(), layered.GetDirection());
        if (layered.GetInsideDist() != 0) put("InsideDist", formatText("%f", layered.GetInsideDist()));
    }
    void own(D_CheckBox& check) {
        if (check.GetFiller().empty()) return;
        put("Filler", check.GetFiller());
        if (m_allRelative) {
            partOfControl("FillerR_W", check.GetFillerWidth(), check.Width());
            partOfControl("FillerR_H", check.GetFillerHeight(), check.Height());
        } else {
            put("Filler_W", check.GetFillerWidth());
            put("Filler_H", check.GetFillerHeight());
        }
    }
    void own(D_ListBox& list) {
        put("ScrollViewDir", list.GetDirection());
        if (int order = list.table()->GetVFillOrder()) put("VFillOrder", order);
        if (int order = list.table()->GetHFillOrder()) put("HFillOrder", order);
        if (list.IsShowEdgeShade()) put("EdgeShade", 1);
        if (list.GetTemplate()) control(list.GetTemplate(), sizeOf(list), "Template");
    }
    void own(D_ScrollView& view) {
        viewSize(view.getViewContentSize());
        children(view.controls(), view);
    }
    void own(D_ScrollViewEx& scrolling) {
        viewSize(scrolling.getViewSize());
        children(scrolling.controls(), scrolling);
    }
    void own(D_Custom& custom) { put("File", custom.GetFile()); }
    void own(D_Canvas& canvas) { children(canvas.controls(), canvas); }

    void values(int value, int maximum, int direction) {
        if (value > 0) put("CurValue", value);
        if (maximum > 0) put("MaxValue", maximum);
        put("Direction", direction);
    }
    void viewSize(Size size) {
        put("VC_W", int(size.width));
        put("VC_H", int(size.height));
    }

    const D_Frame& m_frame;
    bool m_allRelative;
    tinyxml2::XMLPrinter m_out;
};

bool D_Frame::Export(const std::string& path, bool relative, bool compact) const {
    return writeFile(path.empty() ? m_path : path, LayoutExporter(*this, relative, compact).write());
}
