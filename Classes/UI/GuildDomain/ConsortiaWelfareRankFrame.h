// The ranking of members by what they have done for the guild's chests today.
#pragma once

#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"

class ConsortiaWelfareRankFrame : public FormBase {
public:
    ConsortiaWelfareRankFrame() : FormBase("ConsortiaWelfareRank.xml") {}
    static ConsortiaWelfareRankFrame* Instance() { return single<ConsortiaWelfareRankFrame>(); }

    void Show(FormBase* caller);
    // Shows a page of this ranking. In spite of its name, the function has nothing to do with territory.
    void RespTerritoryConsortiaRank(const MSG_RESP_DOMAIN_CHEST_RANK& m);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;

    Pager m_pager;
};
