#include "Classes/UI/Base/Pager.h"

#include <algorithm>
#include <cstdlib>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "engine/base/FormatText.h"

void Pager::attach(BaseFrame* frame, D_Canvas* buttons, std::function<void(int)> request) {
    constexpr int longestNumber = 8;
    m_buttons = buttons;
    m_request = std::move(request);
    onTap(buttons->Find("FirstBtn"), frame, [this] { ask(0); });
    onTap(buttons->Find("PreBtn"), frame, [this] { ask(m_page - 1); });
    onTap(buttons->Find("NextBtn"), frame, [this] { ask(m_page + 1); });
    onTap(buttons->Find("LastBtn"), frame, [this] { ask(m_pages - 1); });
    m_typed = dynamic_cast<D_EditBox*>(buttons->GetControl("EditPage"));
    if (m_typed) {
        m_typed->setInputMaxLength(longestNumber);
        m_typed->SetNumberOnly(true);
        onTap(buttons->Find("ImgPageSearch"), frame, [this] { search(); });
    }
    refresh();
}

void Pager::ask(int page) {
    if (!m_request || !m_lock.take()) return;
    if (m_pages) page = std::min(page, m_pages - 1);
    m_request(std::max(page, 0));
}

void Pager::requestOwnPage() {
    if (m_request && m_lock.take()) m_request(-1);
}

// Requests the page whose number was typed. If the field is empty, it requests the present page again.
void Pager::search() {
    const std::string& typed = m_typed->GetText();
    const int number = typed.empty() ? m_page + 1 : std::atoi(typed.c_str());
    if (number > 0) ask(number - 1);
}

void Pager::answered(int page, int pages) {
    m_lock.release();
    m_pages = std::max(pages, 1);
    m_page = std::clamp(page, 0, m_pages - 1);
    refresh();
    // The requested page is empty by now, so the last page is requested instead.
    if (pages > 0 && page >= pages) ask(m_page);
}

void Pager::forget() {
    m_lock.release();
    m_page = m_pages = 0;
    refresh();
}

void Pager::cancelRequest() { m_lock.release(); }

void Pager::refresh() {
    if (!m_buttons) return;
    const bool turns = m_keepsTurning && m_pages;
    for (const char* button : {"FirstBtn", "PreBtn"}) m_buttons->Enable(button, turns || m_page > 0);
    for (const char* button : {"NextBtn", "LastBtn"})
        m_buttons->Enable(button, turns || m_page + 1 < m_pages);
    if (m_typed) {
        // The page number is shown as a grey hint, which disappears when the player types.
        m_typed->SetText("");
        m_typed->SetTip(m_pages ? std::to_string(m_page + 1) : "");
    }
    m_buttons->SetText("PageLabel", m_pages ? engine::formatText("%d/%d", m_page + 1, m_pages) : "");
}
