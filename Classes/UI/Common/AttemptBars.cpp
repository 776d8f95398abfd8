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
    m_canvas->Show("AddImage", mayAdd());
    if (!mayAdd()) playerItemUse->CloseUseItemAlertFrame(m_ticket);
}

void AttemptBars::show(const Attempts& attempts) {
    m_attempts = attempts;
    const int shown = std::min(attempts.most, Most);
    const int refill = std::max(attempts.refill, 1);
    int passed = refill - int(std::clamp(attempts.seconds, 0.f, float(refill)));
    // Less than a tenth isn't shown, since such a thin line would look like an error.
    if (attempts.refill <= 0 || passed * 10 <= refill) passed = 0;
    for (int i = 1; i <= Most; ++i) {
        const bool isLeft = i <= attempts.left, isNext = i == attempts.left + 1;
        auto* bar = m_canvas->Find<D_Progress>(formatText("CountProgress%d", i));
        bar->setVisible(i <= shown);
        bar->SetMaximum(refill);
        bar->SetContentValue(isLeft ? refill : isNext ? passed : 0);
        m_canvas->Show(formatText("LightSwordImg%d", i), isLeft && i <= shown);
    }
    const bool isCounting = attempts.left < attempts.most && attempts.refill > 0;
    m_canvas->Show("LabelTimeNum", isCounting);
    if (isCounting) m_canvas->SetText("LabelTimeNum", FormateTime(int64_t(attempts.seconds), FormateSeconds));
    refresh();
}
