// Writes a frame back as a layout file.
#include "Classes/Widgets/D_Button.h"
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
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"

using namespace engine;

class LayoutExporter {
public:
    LayoutExporter(const D_Frame& frame, bool relative, bool compact)
        : m_frame(frame), m_relative(relative), m_out(nullptr, compact) {}

    std::string write() {
        m_out.PushHeader(false, true);
        m_out.OpenElement("Layout");
        put("Name", m_frame.m_name);
        if (!m_frame.m_bases.empty()) {
            put("Inherit", m_frame.m_bases[0].file);
        } else {
            Size screen = D_UI::Instance()->GetScreenSize();
            length("W", "R_W", m_relative || m_frame.m_relative & 1, float(m_frame.m_width), screen.width);
            length("H", "R_H", m_relative || m_frame.m_relative & 2, float(m_frame.m_height), screen.height);
        }
        if (!m_frame.m_sheet.empty()) put("res", m_frame.m_sheet);
        if (!m_frame.m_background.empty() && !m_frame.m_backgroundInherited)
            put("Background", m_frame.m_background);
        if (m_frame.m_pop) put("IsPop", 1);
        for (D_Control* child : m_frame.m_root->controls())
            if (!m_frame.IsInheritCtrl(child))
                control(child, float(m_frame.m_width), float(m_frame.m_height));
        m_out.CloseElement();
        return m_out.CStr();
    }

private:
    using Geometry = D_Control::Geometry;

    void put(const char* name, const std::string& value) { m_out.PushAttribute(name, value.c_str()); }
    void put(const char* name, int value) { m_out.PushAttribute(name, value); }
    void put(const char* name, const Picture& p) { put(name, formatText("{%d,%s}", int(p.kind), p.name)); }
    void put(const char* name, Color3 c) { put(name, formatText("%d,%d,%d", c.r, c.g, c.b)); }
    void part(const char* name, float value, float whole) {
        put(name, formatText("%.2f", whole != 0 ? value / whole : 0.f));
    }
    void length(const char* absolute, const char* relative, bool isRelative, float value, float whole) {
        if (isRelative)
            part(relative, value, whole);
        else
            put(absolute, int(value));
    }

    void geometry(D_Control* c, float pw, float ph) {
        const Geometry& g = c->geometry;
        auto has = [&](int bit) { return bool(g.relative & bit); };
        float width = float(c->Width()), height = float(c->Height());
        Point at = c->getPosition();
        if (m_relative || has(Geometry::RelX))
            part("R_X", at.x, pw);
        else if (has(Geometry::RelRight))
            part("R_Right", pw - width - at.x, pw);
        else if (!(g.anchor & Geometry::FromRight))
            put("X", int(at.x));
        if (m_relative || has(Geometry::RelY))
            part("R_Y", at.y, ph);
        else if (has(Geometry::RelTop))
            part("R_Top", ph - height - at.y, ph);
        else if (!(g.anchor & Geometry::FromTop))
            put("Y", int(at.y));
        length("W", "R_W", m_relative || has(Geometry::RelWidth), width, g.fixed == 1 ? ph : pw);
        length("H", "R_H", m_relative || has(Geometry::RelHeight), height, g.fixed == 2 ? pw : ph);
        if (!m_relative && g.anchor & Geometry::FromTop && !has(Geometry::RelTop))
            put("Top", int(ph - height - at.y));
        if (!m_relative && g.anchor & Geometry::FromRight && !has(Geometry::RelRight))
            put("Right", int(pw - width - at.x));
    }

    void common(D_Control* c) {
        const Geometry& g = c->geometry;
        if (g.fixed) put("Fixed", g.fixed);
        if (c->IsTouchEnable()) put("Touch", c->IsClipToAncestors() ? 1 : 2);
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

    void children(const D_Canvas::Controls& controls, float width, float height) {
        for (D_Control* child : controls) control(child, width, height);
    }

    void control(D_Control* c, float pw, float ph, const char* element = nullptr) {
        static const std::map<int, const char*> elements = {{CtrlButton, "Button"},
                                                            {CtrlEditBox, "EditBox"},
                                                            {CtrlLabel, "Label"},
                                                            {CtrlProgress, "Progress"},
                                                            {CtrlImage, "Image"},
                                                            {CtrlCanvas, "Canvas"},
                                                            {CtrlListBox, "ListBox"},
                                                            {CtrlLabelBMP, "LabelBMP"},
                                                            {CtrlCheckBox, "CheckBox"},
                                                            {CtrlTimerImage, "TimerImage"},
                                                            {CtrlProgressEx, "ProgressEx"},
                                                            {CtrlScrollView, "ScrollView"},
                                                            {CtrlScrollViewEx, "ScrollViewEx"},
                                                            {CtrlCustom, "Custom"},
                                                            {CtrlResImage, "ResImage"}};
        auto known = elements.find(c->GetType());
        if (known == elements.end()) return;
        m_out.OpenElement(element ? element : known->second);
        put("Name", c->GetName());
        geometry(c, pw, ph);
        common(c);
        particular(c);
        m_out.CloseElement();
    }

    void particular(D_Control* c) {
        float width = float(c->Width()), height = float(c->Height());
        if (auto* label = dynamic_cast<D_Label*>(c)) {
            if (!label->GetText().empty()) put("Text", label->GetText());
            put("Color", label->GetColor());
            if (label->GetHorizontalAlignment() != AlignCenter)
                put("TextAlignment", label->GetHorizontalAlignment());
            if (label->GetVerticalAlignment() != AlignMiddle)
                put("VTextAlignment", label->GetVerticalAlignment());
            if (!label->GetBmpFont().empty()) put("BmpFont", label->GetBmpFont());
            if (label->IsMultline()) put("Multline", 1);
            if (label->IsVerbatim()) put("Verbatim", 1);
            if (m_relative)
                put("R_FSize", formatText("%f", height > 0 ? label->GetFontSize() / height : 0.f));
            else
                put("FSize", formatText("%f", label->GetFontSize()));
        } else if (auto* box = dynamic_cast<D_EditBox*>(c)) {
            Point margin = box->GetMargin();
            if (margin != Point{}) put("Padding", formatText("{%d,%d};", int(margin.x), int(margin.y)));
            put("Color", box->GetColor());
            if (box->GetFontSize() > 0) put("FSize", int(box->GetFontSize()));
            if (box->IsNumberOnly()) put("IsNum", 1);
        } else if (auto* resource = dynamic_cast<D_ResImage*>(c)) {
            put("ResID", resource->GetResID());
        } else if (auto* image = dynamic_cast<D_Image*>(c)) {
            if (!image->GetImage().empty()) put("Image", image->GetImage());
            put("SizeMode", image->GetSizeMode());
        } else if (auto* timer = dynamic_cast<D_TimerImage*>(c)) {
            if (!timer->GetImage().empty()) put("Image", timer->GetImage());
            put("TimerType", timer->GetTimerType());
        } else if (auto* bitmap = dynamic_cast<D_LabelBMP*>(c)) {
            put("Text", bitmap->GetText());
            put("File", bitmap->getFntFile());
        } else if (auto* bar = dynamic_cast<D_ProgressEx*>(c)) {
            if (!bar->GetProBackground().empty())
                put("ProgressBackground", Picture{ImgFile, bar->GetProBackground()});
            if (!bar->GetContentImage().empty())
                put("ProgressImage", Picture{ImgFile, bar->GetContentImage()});
            values(bar->GetCurrentValue(), bar->GetMaximum(), bar->GetDirection());
        } else if (auto* layered = dynamic_cast<D_Progress*>(c)) {
            std::string pictures;
            for (const auto& layer : layered->layers())
                pictures += formatText("{%d,%s};", int(layer.picture.kind), layer.picture.name);
            put("ProgressImage", pictures);
            values(layered->GetCurrentValue(), layered->GetMaximum(), layered->GetDirection());
            if (layered->GetInsideDist() != 0) put("InsideDist", formatText("%f", layered->GetInsideDist()));
        } else if (auto* check = dynamic_cast<D_CheckBox*>(c)) {
            if (check->GetFiller().empty()) return;
            put("Filler", check->GetFiller());
            if (m_relative) {
                put("FillerR_W", formatText("%f", width > 0 ? check->GetFillerWidth() / width : 0.f));
                put("FillerR_H", formatText("%f", height > 0 ? check->GetFillerHeight() / height : 0.f));
            } else {
                put("Filler_W", check->GetFillerWidth());
                put("Filler_H", check->GetFillerHeight());
            }
        } else if (auto* list = dynamic_cast<D_ListBox*>(c)) {
            put("ScrollViewDir", list->GetDirection());
            if (int order = list->table()->GetVFillOrder()) put("VFillOrder", order);
            if (int order = list->table()->GetHFillOrder()) put("HFillOrder", order);
            if (list->IsShowEdgeShade()) put("EdgeShade", 1);
            if (list->GetTemplate()) control(list->GetTemplate(), width, height, "Template");
        } else if (auto* view = dynamic_cast<D_ScrollView*>(c)) {
            viewSize(view->getViewContentSize());
            children(view->controls(), width, height);
        } else if (auto* scrolling = dynamic_cast<D_ScrollViewEx*>(c)) {
            viewSize(scrolling->getViewSize());
            children(scrolling->controls(), width, height);
        } else if (auto* custom = dynamic_cast<D_Custom*>(c)) {
            put("File", custom->GetFile());
        } else if (auto* canvas = dynamic_cast<D_Canvas*>(c)) {
            children(canvas->controls(), width, height);
        }
    }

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
    bool m_relative;
    tinyxml2::XMLPrinter m_out;
};

bool D_Frame::Export(const std::string& path, bool relative, bool compact) const {
    return writeFile(path.empty() ? m_path : path, LayoutExporter(*this, relative, compact).write());
}
