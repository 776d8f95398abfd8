// Lists the members who have taken a share of a gift, with the amounts.
#pragma once

#include <cstdint>

#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"

class ConsortiaWelfareRedRecordFrame : public FormBase {
public:
    ConsortiaWelfareRedRecordFrame() : FormBase("ConsortiaWelfareRedRecord.xml") {}
    static ConsortiaWelfareRedRecordFrame* Instance() { return single<ConsortiaWelfareRedRecordFrame>(); }

    void Show(FormBase* caller, uint16_t gift);  // `gift`: its id
    // Requests the list of members who have taken shares of the gift, if the window is open. Called again
    // with each list of gifts, since more shares may be taken.
    void ask();
    void RespDomainRedPacketRecord(const MSG_RESP_DOMAIN_REDPACKET_RECORD& m);

protected:
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;

    uint16_t m_gift = 0;      // id of the gift that is shown
    uint16_t m_askedFor = 0;  // id of the gift that was requested last
    // Locked while a list is awaited. If the player has opened another gift meanwhile, that one is requested
    // once the lock opens.
    RequestLock m_lock{[this] {
        if (!m_lock.isTaken() && m_askedFor != m_gift) ask();
    }};
};
