#include "Classes/Logic/Activity/Activities.h"

#include <algorithm>

#include "Classes/Logic/Player/PlayerHub.h"

PerAccount<Activities> activities{PlayerHub::Clear::ExtendedActivity};

namespace {

template <class Entries>
auto* findIn(Entries& entries, int type, int mark) {
    const auto entry = std::ranges::find_if(
        entries, [=](const AC_Outline_Info& e) { return e.type == type && e.mark == mark; });
    return entry == entries.end() ? nullptr : &*entry;
}

}  // namespace

void Activities::setInfo(const MSG_RESP_AC_INFO& info) {
    m_info = info;
    entries.clear();
}

const AC_Outline_Info* Activities::find(int type, int mark) const { return findIn(entries, type, mark); }

void Activities::SetHitFlag(uint8_t type, uint8_t mark, uint8_t seen) {
    if (AC_Outline_Info* entry = findIn(entries, type, mark)) entry->seen = seen;
}

void Activities::forgetNotices() {
    documentIsRead = false;
    notices.clear();
    details.clear();
}

const std::string* Activities::content(int mark) const {
    const auto content = mark < 0 ? m_contents.end() : m_contents.find(uint8_t(mark));
    const bool hasArrived = content != m_contents.end() && content->second.isComplete;
    return hasArrived ? &content->second.text : nullptr;
}

void Activities::addContent(uint8_t mark, std::span<const char> text, uint8_t part) {
    Content& content = m_contents[mark];
    // Only the free lottery sends texts in one part. For other games, `OnlyPart` is the last of several.
    const bool isWhole = part == OnlyPart && kindOfActivity(mark) == FreeLotteryActivity;
    if (part == FirstPart || isWhole) content = {};
    // Leaves out zeros, which a part can contain anywhere.
    std::ranges::copy_if(text, std::back_inserter(content.text), [](char c) { return c != 0; });
    content.isComplete = part >= LastPart;
}

double Activities::GetAcTime(int mark) const {
    const auto time = m_times.find(mark);
    return time == m_times.end() ? 0 : time->second;
}

void Activities::Update(double seconds) {
    if (!selected()) return;
    for (auto& [key, left] : m_times) left = std::max(0.0, left - seconds);
}

void Activities::ClearData() {
    m_info.user = -1;
    entries.clear();
    selectedType = selectedMark = -1;
    document.clear();
    forgetNotices();
    m_records.clear();
    m_contents.clear();
    m_times.clear();
}
