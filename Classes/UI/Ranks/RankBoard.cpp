#include "Classes/UI/Ranks/RankBoard.h"

#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

bool isSelf(const RankedPlayer& player) { return player.userId == GetMainPlayer()->GetUserId(); }

}  // namespace

void RankBoard::attach(BaseFrame* frame, const std::string& canvas, int entrance,
                       std::function<void(int)> request) {
    m_frame = frame;
    m_canvas = frame->get<D_Canvas>(canvas);
    m_list = m_canvas->Find<D_ListBox>("RankList");
    m_entrance = entrance;
    m_request = std::move(request);
    m_pager.attach(frame, m_canvas->Find<D_Canvas>("PageCanvs"), [this](int page) {
        m_canvas->Show("LabelLoading");
        m_request(page);
    });
    if (m_canvas->GetControl("PersonMenu"))
        m_menu.attach(frame, canvas + ".PersonMenu", canvas + ".MenuShade", entrance,
                      [frame] { frame->Close(); });
}

void RankBoard::open() {
    m_list->RemoveAll();
    m_pager.forget();
    m_pager.requestOwnPage();
}

void RankBoard::cancelRequest() {
    m_canvas->Show("LabelLoading", false);
    m_pager.cancelRequest();
}

void RankBoard::show(int page, int total, const std::vector<RankedPlayer>& players,
                     const std::function<void(D_Canvas*, int)>& fillMore) {
    m_canvas->Show("LabelLoading", false);
    if (m_menu.canvas()) m_menu.hide();
    m_pager.answered(page, Pager::pagesFor(total));
    m_list->RemoveAll();
    m_ownRow = -1;
    for (int i = 0; i < int(players.size()); ++i) {
        const RankedPlayer& player = players[size_t(i)];
        if (player.isOwnGuild || isSelf(player)) m_ownRow = i;
        auto* row = m_list->Append()->Find<D_Canvas>("ItemCanvs");
        fill(row, m_pager.rank(i), player);
        if (fillMore) fillMore(row, i);
    }
}

void RankBoard::fill(D_Canvas* row, int rank, const RankedPlayer& player) {
    const bool isOwn = isSelf(player), hasTown = player.userId > 0;
    showRank(
        row,
        {.rank = rank, .name = player.name, .points = player.points, .isOwn = isOwn || player.isOwnGuild});
    if (D_Control* view = row->GetControl("ViewCanvs")) {
        row->SetText("ViewCanvs.Label", Texts::Visit);
        row->Enable("ViewCanvs", hasTown);
        view->setVisible(!isOwn);
        if (hasTown) onTap(view, m_frame, [=, this] { visit(player); });
    }
    if (!m_menu.canvas()) return;
    onTap(row, m_frame, [=, this] {
        if (!isOwn && hasTown)
            m_menu.open(row->Find("NameLabel"), {player.userId, player.name}, {PersonBefriend});
    });
}

void RankBoard::visit(const RankedPlayer& player) {
    GetMainPlayer()->VisitPlayer(player.userId, m_entrance);
    ChoosePlayer::Instance()->SetGuildFlag(player.guild, player.banner);
    Interlude::whenCovered([frame = m_frame] { frame->Close(); });
}
