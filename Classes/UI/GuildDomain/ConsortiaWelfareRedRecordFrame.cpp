#include "Classes/UI/GuildDomain/ConsortiaWelfareRedRecordFrame.h"

#include <utility>

#include "Classes/Data/TextTables.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {
constexpr uint32_t TextTitle = 992510, TextTakers = 115036, TextNothing = 992603;
}  // namespace

void ConsortiaWelfareRedRecordFrame::Show(FormBase* caller, uint16_t gift) {
    m_caller = caller;
    m_gift = gift;
    FormBase::Show();
    ask();
}

void ConsortiaWelfareRedRecordFrame::ask() {
    if (!IsShow() || !m_lock.take()) return;
    m_askedFor = m_gift;
    RequestDomainRedPacketRecord(m_gift);
}

void ConsortiaWelfareRedRecordFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("TxtLabel", TextTakers);
    setText("Empty.Label", TextNothing);
}

void ConsortiaWelfareRedRecordFrame::_initData() {
    FormBase::_initData();
    get<D_ListBox>("RedRecordListBox")->RemoveAll();
    setText("CashNumLabel", "");
    show("Empty");
}

void ConsortiaWelfareRedRecordFrame::RespDomainRedPacketRecord(const MSG_RESP_DOMAIN_REDPACKET_RECORD& m) {
    // The answer doesn't have the gift's id, so it belongs to the gift that was requested last. This is
    // checked before the lock opens, since that can request another gift.
    const bool isOther = m_askedFor != m_gift;
    m_lock.release();
    if (!IsShow() || isOther) return;
    const auto takers = Message::entries(m.takers, m.count);
    auto* list = get<D_ListBox>("RedRecordListBox");
    list->Build(int(takers.size()));
    show("Empty", takers.empty());
    for (size_t i = 0; i < takers.size(); ++i) {
        auto* row = list->Data(int(i))->Find<D_Canvas>("ItemCanvs");
        row->Show("CanvasBkg", i % 2 == 0);
        row->SetText("NameLabel", text(takers[i].name));
        row->SetText("Num", std::to_string(takers[i].amount));
    }
    constexpr int mostShares = 50;
    setText("CashNumLabel", engine::formatText("%d/%d", int(takers.size()), mostShares));
}

void ConsortiaWelfareRedRecordFrame::_doClose() {
    FormBase::_doClose();
    BaseFrame* caller = std::exchange(m_caller, nullptr);
    if (caller && !FrameManager::Instance()->IsClosingAll()) caller->ShowFrame();
}
