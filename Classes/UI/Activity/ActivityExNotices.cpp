// The notices on the page of events: reads their document, shows their texts and pictures, and handles the
// button below them.
#include <algorithm>

#include "Classes/Data/ShopConfig.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "Classes/Widgets/D_UI.h"

namespace {

using Detail = AC_Notice_Detail_Info;

// Looks at the first two parts of a notice: returns its text and its picture. If both are texts, or both
// pictures, returns the second.
std::vector<ActivityNotice::Part> shownParts(const ActivityNotice& notice) {
    constexpr size_t most = 2;
    std::vector<ActivityNotice::Part> shown;
    for (size_t i = 0; i < std::min(notice.parts.size(), most); ++i) {
        const ActivityNotice::Part& part = notice.parts[i];
        if (part.type != ActivityNotice::Text && part.type != ActivityNotice::Picture) continue;
        std::erase_if(shown, [&](const auto& other) { return other.type == part.type; });
        shown.push_back(part);
    }
    return shown;
}

// Sets the text, and returns its height, which is at least `least`.
float write(D_Label& label, const std::string& text) {
    constexpr float least = 30;
    constexpr bool drawsAtOnce = true;  // so that the height is known
    label.SetText(text, drawsAtOnce);
    label.SetVerticalAlignment(AlignTop);
    return std::max(label.getFontContentSize().height, uiScaled(least));
}

// Shows a picture. While it is loading, `file` is empty, and a text is shown instead.
void paint(D_Canvas& canvas, const std::string& file) {
    canvas.Show("Img", !file.empty());
    canvas.Show("ImgLoading", file.empty());
    canvas.SetText("ImgLoading", Texts::UntyingRibbons);
    if (!file.empty()) canvas.SetPicture("Img", file);
}

void openScreen(Detail::Screen screen) {
    switch (screen) {
        case Detail::Shop: return Screens::show("ShopFrame", {.tab = ShopSparks});
        case Detail::Recruits: Shortcuts::go(From::City, MoreRecruit); return;
        case Detail::Heroes: return Screens::show("HeroFrame");
    }
}

}  // namespace

void ActivityExFrame::readDocument(const std::string& document) {
    auto notices = readActivityNotices(document);
    if (!notices) return;
    activities->notices = std::move(*notices);
    activities->documentIsRead = true;
    for (const auto& [mark, notice] : activities->notices)
        for (const ActivityNotice::Part& part : notice.parts)
            if (part.type == ActivityNotice::Picture) m_pictures.get(part.content);  // begins to load it
    reflashNotice();
}

void ActivityExFrame::Server_RespAcNotice(const MSG_RESP_AC_TAG_NOTICE& message) {
    const Detail detail = message.detail;
    activities->details[detail.mark] = detail;
    SetHitFlag(NoticeEntry, detail.mark, detail.seen);
    if (activities->isSelected(NoticeEntry, detail.mark)) reflashNotice();
}

void ActivityExFrame::Server_RespAcNotticeReward(const MSG_RESP_AC_NOTICE_GAIN& m) {
    if (eventHasEnded(m.result)) return Close();
    if (m.result != ActivityDone && m.result != m.AlsoDone) return;
    SetHitFlag(NoticeEntry, m.mark, m.seen);
    if (const auto detail = activities->details.find(m.mark); detail != activities->details.end())
        detail->second.taken = 1;
    if (activities->selectedMark == m.mark) reflashSel();
}

void ActivityExFrame::reflashNotice() {
    const AC_Outline_Info* entry = activities->selected();
    if (!IsShow() || !entry || entry->type != NoticeEntry) return;
    const auto notice = activities->notices.find(entry->mark);
    const auto detail = activities->details.find(entry->mark);
    const bool ready = notice != activities->notices.end() && detail != activities->details.end();
    showContent(ready);
    if (!ready) return;
    const Detail& info = detail->second;
    show(Content + "Title");
    setTitle(notice->second.title);
    const std::string bar = Content + "BottomCanvs";
    const bool isReward = info.action == Detail::TakeReward;
    show(bar, info.action != Detail::Nothing);
    show(bar + ".Canvs_1", !isReward);
    show(bar + ".Canvs_2", isReward);
    setText(bar + ".Canvs_1.Btn.Label", info.action == Detail::OpenScreen ? Texts::LetsGo : Texts::GoThere);
    setText(bar + ".Canvs_2.CashCanvs.Label", std::to_string(info.amount));
    setText(bar + ".Canvs_2.Btn.Label", info.taken ? Texts::Taken : Texts::TakeIt);
    enable(bar + ".Canvs_2.Btn", !info.taken);
    showNoticeParts(notice->second);
}

void ActivityExFrame::showNoticeParts(const ActivityNotice& notice) {
    const float between = uiScaled(10), barHeight = uiScaled(90);
    auto* canvas = get<D_Canvas>(Content + "NoticeCanvas");
    // The bar with the notice's button covers the lower part of the canvas.
    const float bottom = get(Content + "BottomCanvs")->isVisible() ? barHeight : 0;
    const float width = float(canvas->Width()), viewHeight = float(canvas->Height()) - bottom;
    m_notice->RemoveAll();
    m_notice->setViewSize({width, viewHeight});
    m_notice->setPosition(0, bottom);

    struct Shown {
        D_Control* control;
        float height;  // of a picture, or of the text in a label
    };
    std::vector<Shown> parts;
    float total = 0;
    for (const ActivityNotice::Part& part : shownParts(notice)) {
        const std::string name = part.type == ActivityNotice::Text ? "Label" : "ImgCanvas";
        D_Control* control = canvas->Find(name)->Clone();
        if (!control) continue;
        control->setVisible(true);
        m_notice->Append(control, name);
        float height = float(control->Height());
        if (auto* label = dynamic_cast<D_Label*>(control)) height = write(*label, part.content);
        if (auto* picture = dynamic_cast<D_Canvas*>(control)) paint(*picture, m_pictures.get(part.content));
        parts.push_back({control, height});
        total += height + between;
    }
    total = std::max(total, viewHeight);
    m_notice->setViewContentSize({width, total});
    float top = total;
    for (auto [control, height] : parts) {
        control->setPosition((width - float(control->Width())) / 2, top - float(control->Height()));
        top -= height + between;
    }
    m_notice->CameraMoveTo({width / 2, total});
}

void ActivityExFrame::noticeClick() {
    const auto detail = activities->details.find(activities->selectedMark);
    if (detail == activities->details.end()) return;
    const Detail& info = detail->second;
    switch (Detail::Action(info.action)) {
        case Detail::TakeReward: return RequestAcNotticeReward(info.mark);
        case Detail::OpenScreen: return openScreen(Detail::Screen(info.screen));
        case Detail::OpenPage: return PlatformImpl::getInstance()->OpenGrowserSkip(text(info.address));
        case Detail::OpenBrowser: return PlatformImpl::getInstance()->BrowserToJump(text(info.address));
        case Detail::Nothing: return;
    }
}
