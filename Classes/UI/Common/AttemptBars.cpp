#include "Classes/UI/Common/AttemptBars.h"

#include <algorithm>

#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;

void AttemptBars::attach(FormBase* frame, const std::string& canvas, uint16_t ticket) {
    m_canvas = frame->get<D_Canvas>(canvas);
    m_ticket = ticket;
    onTap(m_canvas->Find("AddImage"), frame, [this, frame] {
        if (mayAdd()) FunctionHelp::WantToDo(HelpUseItem, m_ticket, frame);
    });
}

bool AttemptBars::mayAdd() const {
    return m_attempts.left < m_attempts.most && playerItemUse->CanUseItem(m_ticket);
}

bool AttemptBars::needsTicket() const { return m_attempts.left < 1 && playerItemUse->CanUseItem(m_ticket); }
bool AttemptBars::canEnter() const { return m_attempts.left > 0 || needsTicket(); }

void AttemptBars::refresh() const {
    if (!m_canvas) return;
    const bool may = mayAdd();
    m_canvas->Show("AddImage", may);
    if (!may) playerItemUse->CloseUseItemAlertFrame(m_ticket);
}

void AttemptBars::show(const Attempts& attempts) {
    m_attempts = attempts;
    const int shown = std::min(attempts.most, Most);
    const int whole = std::max(attempts.refill, 1);
    const int part = whole - int(std::clamp(attempts.seconds, 0.f, float(whole)));
    for (int i = 1; i <= Most; ++i) {
        auto* bar = m_canvas->Find<D_Progress>(formatText("CountProgress%d", i));
        const bool full = i <= attempts.left, fills = i == attempts.left + 1 && attempts.refill > 0;
        bar->setVisible(i <= shown);
        bar->SetMaximum(whole);
        // Less than a tenth isn't shown, since such a thin line would look like an error.
        bar->SetContentValue(full ? whole : fills && part * 10 > whole ? part : 0);
        m_canvas->Show(formatText("LightSwordImg%d", i), full && i <= shown);
    }
    const bool counts = attempts.left < attempts.most && attempts.refill > 0;
    m_canvas->Show("LabelTimeNum", counts);
    if (counts) m_canvas->SetText("LabelTimeNum", FormateTime(int64_t(attempts.seconds), FormateSeconds));
    refresh();
}
