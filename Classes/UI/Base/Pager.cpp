#include "Classes/UI/Base/Pager.h"

#include <algorithm>

#include "Classes/UI/Base/BaseFrame.h"
#include "engine/base/FormatText.h"

void Pager::attach(BaseFrame* frame, D_Canvas* buttons, std::function<void(int)> request) {
    m_buttons = buttons;
    m_request = std::move(request);
    onTap(buttons->Find("FirstBtn"), frame, [this] { ask(0); });
    onTap(buttons->Find("PreBtn"), frame, [this] { ask(m_page - 1); });
    onTap(buttons->Find("NextBtn"), frame, [this] { ask(m_page + 1); });
    onTap(buttons->Find("LastBtn"), frame, [this] { ask(m_pages - 1); });
    refresh();
}

void Pager::ask(int page) {
    if (m_pending) return;
    m_pending = true;
    m_request(std::clamp(page, 0, m_pages - 1));
}

void Pager::answered(int page, int pages) {
    m_pending = false;
    m_pages = std::max(pages, 1);
    m_page = std::clamp(page, 0, m_pages - 1);
    refresh();
}

void Pager::refresh() {
    for (const char* button : {"FirstBtn", "PreBtn"}) m_buttons->Enable(button, m_page > 0);
    for (const char* button : {"NextBtn", "LastBtn"}) m_buttons->Enable(button, m_page + 1 < m_pages);
    m_buttons->SetText("PageLabel", engine::formatText("%d/%d", m_page + 1, m_pages));
}
