#include "Classes/Net/NetCenter/GuideMessages.h"

#include "Classes/Platform/base/CmdMgr.h"
#include "engine/base/FormatText.h"

namespace {

struct MSG_REQUEST_UPDATEGUIDESUB {
    Head<MSG_REQUEST_UPDATEGUIDESUB, 1028> head;
    uint32_t sequence;
    int64_t spare;
    int32_t step;
    int32_t spare2;
};
static_assert(sizeof(MSG_REQUEST_UPDATEGUIDESUB) == 24);

}  // namespace

void RequesUpdateGuide(int64_t finished) {
    if (finished < 0) return;
    auto m = request<MSG_REQUEST_UPDATEGUIDE>();
    m.finished = finished;
    send(m);
    // The analytics services get the mask, too.
    NC::Notify(NC::GuideFinished, engine::formatText("fb_content_id:%lld", finished));
}

void RequesUpdateGuideSub(int32_t step) {
    if (step < 0) return;
    auto m = request<MSG_REQUEST_UPDATEGUIDESUB>();
    m.step = step;
    send(m);
}
