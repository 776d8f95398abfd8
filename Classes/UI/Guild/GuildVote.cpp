#include "Classes/UI/Guild/GuildVote.h"

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t { TextVote = 36107, TextVoted = 36112, TextNoVote = 36113, TextWhy = 36125 };

}  // namespace

void GuildVote::attach(MyConsortiaFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("CanvasVote");
    m_candidates = m_page->Find<D_ListBox>("MemberListBox");
    m_pager.attach(frame, m_page->Find<D_Canvas>("PageCanvs"), RequestConsortiaVoteInfo);
    m_left.attach(m_page->Find<D_Label>("InfoCanvs.TimeLabel"),
                  [](int64_t seconds) { return FormateTimeTrim(seconds); });
}

void GuildVote::setText() { m_page->SetText("InfoCanvs.TipLabel", TextWhy); }

void GuildVote::reset() {
    m_candidates->RemoveAll();
    m_pager.forget();
    m_left.stop();
}

void GuildVote::open() {
    m_page->Show("LabelLoading", !m_candidates->Count());
    m_pager.ask(0);
}

void GuildVote::AppendItems_Vote(const MSG_RESP_CONSORTIAVOTEINFO& m) {
    m_pager.answered(m.page, Pager::pagesFor(m.total));
    m_left.start(m.seconds);
    m_voted = m.voted == 1;
    m_page->Show("LabelLoading", false);
    m_candidates->RemoveAll();
    m_votes.clear();
    for (const GuildCandidate& candidate : arrived(m, m.candidates, m.count)) {
        auto* row = m_candidates->Append()->Find<D_Canvas>("ItemCanvs");
        const int64_t id = candidate.userId;
        m_votes.push_back({id, candidate.votes});
        row->SetText("NameLabel", text(candidate.name));
        showJob(row, officeOf(id), candidate.contribution);
        row->SetText("VoteCountLabel", std::to_string(candidate.votes));
        row->SetText("WealthCanvas.LabelNum", std::to_string(candidate.contribution));
        row->SetText("VoteCanvs.Label", TextVote);
        row->Show("VoteCanvs", !m_voted);
        onTap(row->Find("VoteCanvs"), m_frame, [=, this] { vote(id); });
    }
}

GuildJob GuildVote::officeOf(int64_t userId) const {
    if (userId == Guild::record().leaderId) return JobLeader;
    return m_frame->members.isVice(userId) ? JobVice : JobNone;
}

void GuildVote::vote(int64_t candidate) {
    if (m_voted) return say(TextVoted);
    if (!Guild::record().voting) return say(TextNoVote);
    m_voted = playerGuild->hasVoted = true;
    for (int i = 0; i < m_candidates->Count(); ++i) m_candidates->Data(i)->Show("ItemCanvs.VoteCanvs", false);
    RequestConsortiaVote(candidate);
}

void GuildVote::Server_RespConsortiaVote(const MSG_RESP_CONSORTIAVOTE& message) {
    for (size_t i = 0; i < m_votes.size() && int(i) < m_candidates->Count(); ++i) {
        auto& [candidate, votes] = m_votes[i];
        if (candidate != message.candidate) continue;
        auto* row = m_candidates->Data(int(i))->Find<D_Canvas>("ItemCanvs");
        row->SetText("VoteCountLabel", std::to_string(++votes));
    }
}
