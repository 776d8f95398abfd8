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

const std::string Content = "RightCanvas.ContentCanvas.";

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
    label.SetText(text, true);
    label.SetVerticalAlignment(AlignTop);
    return std::max(label.getFontContentSize().height, uiScaled(least));
}

void paint(D_Canvas& canvas, const std::string& file) {
    canvas.Show("Img", !file.empty());
    canvas.Show("ImgLoading", file.empty());
    canvas.SetText("ImgLoading", Texts::UntyingRibbons);
    if (!file.empty()) canvas.SetPicture("Img", file);
}

void openScreen(AC_Notice_Detail_Info::Screen screen) {
    switch (screen) {
        case AC_Notice_Detail_Info::Shop: return Screens::show("ShopFrame", {.tab = ShopSparks});
        case AC_Notice_Detail_Info::Recruits: Shortcuts::go(From::City, MoreRecruit); return;
        case AC_Notice_Detail_Info::Heroes: return Screens::show("HeroFrame");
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
            if (part.type == ActivityNotice::Picture) m_pictures.get(part.content);
    if (const auto* entry = activities->selected(); IsShow() && entry && entry->type == NoticeEntry)
        reflashNotice();
}

void ActivityExFrame::Server_RespAcNotice(const MSG_RESP_AC_TAG_NOTICE& message) {
    const AC_Notice_Detail_Info detail = message.detail;
    activities->details[detail.mark] = detail;
    SetHitFlag(NoticeEntry, detail.mark, detail.seen);
    if (IsShow() && activities->isSelected(NoticeEntry, detail.mark)) reflashNotice();
}

void ActivityExFrame::Server_RespAcNotticeReward(const MSG_RESP_AC_NOTICE_GAIN& m) {
    if (m.result == ActivityOver || m.result == ActivityGone) return Close();
    if (m.result != ActivityDone && m.result != m.AlsoDone) return;
    SetHitFlag(NoticeEntry, m.mark, m.seen);
    if (const auto detail = activities->details.find(m.mark); detail != activities->details.end())
        detail->second.taken = 1;
    if (activities->selectedMark == m.mark) reflashSel();
}

void ActivityExFrame::reflashNotice() {
    const int mark = activities->selectedMark;
    const auto notice = activities->notices.find(mark);
    const auto detail = activities->details.find(mark);
    const bool ready = notice != activities->notices.end() && detail != activities->details.end();
    show("RightCanvas.ContentLoading", !ready);
    show("RightCanvas.ContentCanvas", ready);
    if (!ready) return;
    const AC_Notice_Detail_Info& info = detail->second;
    show(Content + "Title");
    setTitle(notice->second.title);
    const std::string bar = Content + "BottomCanvs";
    const bool isReward = info.action == AC_Notice_Detail_Info::TakeReward;
    show(bar, info.action != AC_Notice_Detail_Info::Nothing);
    show(bar + ".Canvs_1", !isReward);
    show(bar + ".Canvs_2", isReward);
    setText(bar + ".Canvs_1.Btn.Label",
            info.action == AC_Notice_Detail_Info::OpenScreen ? Texts::LetsGo : Texts::GoThere);
    setText(bar + ".Canvs_2.CashCanvs.Label", std::to_string(info.amount));
    setText(bar + ".Canvs_2.Btn.Label", info.taken ? Texts::Taken : Texts::TakeIt);
    enable(bar + ".Canvs_2.Btn", !info.taken);
    showNoticeParts(notice->second);
}

void ActivityExFrame::showNoticeParts(const ActivityNotice& notice) {
    const float between = uiScaled(10), barHeight = uiScaled(90);
    auto* room = get<D_Canvas>(Content + "NoticeCanvas");
    const bool hasBar = get(Content + "BottomCanvs")->isVisible();
    const float width = float(room->Width()), high = float(room->Height()) - (hasBar ? barHeight : 0);
    m_notice->RemoveAll();
    m_notice->setViewSize({width, high});
    m_notice->setPosition(0, hasBar ? barHeight : 0);

    std::vector<std::pair<D_Control*, float>> parts;  // with their heights
    float total = 0;
    for (const ActivityNotice::Part& part : shownParts(notice)) {
        const std::string name = part.type == ActivityNotice::Text ? "Label" : "ImgCanvas";
        D_Control* control = room->Find(name)->Clone();
        if (!control) continue;
        control->setVisible(true);
        m_notice->Append(control, name);
        float height = float(control->Height());
        if (auto* label = dynamic_cast<D_Label*>(control)) height = write(*label, part.content);
        if (auto* canvas = dynamic_cast<D_Canvas*>(control)) paint(*canvas, m_pictures.get(part.content));
        parts.emplace_back(control, height);
        total += height + between;
    }
    total = std::max(total, high);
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
    const AC_Notice_Detail_Info& info = detail->second;
    switch (AC_Notice_Detail_Info::Action(info.action)) {
        case AC_Notice_Detail_Info::TakeReward: return RequestAcNotticeReward(info.mark);
        case AC_Notice_Detail_Info::OpenScreen: return openScreen(AC_Notice_Detail_Info::Screen(info.screen));
        case AC_Notice_Detail_Info::OpenPage:
            return PlatformImpl::getInstance()->OpenGrowserSkip(text(info.address));
        case AC_Notice_Detail_Info::OpenBrowser:
            return PlatformImpl::getInstance()->BrowserToJump(text(info.address));
        case AC_Notice_Detail_Info::Nothing: return;
    }
}
