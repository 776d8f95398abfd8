#include "Classes/UI/Guild/GuildPosts.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/Guild/MyConsortiaRecruitAlertFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t {
    TextYes = 216,
    TextNo = 217,
    TextNoNumber = 34232,
    TextPublish = 115079,
    TextWealth = 115080,
    TextHint = 115081,
    TextUnchecked = 115086,
    TextOwnPost = 115090,
    TextSpent = 115091
};

constexpr int MostDigits = 9;
// For leaders, the form for the guild's own post is above the list, so their list is shorter.
constexpr const char *ShortList = "CanvsRecruitList.RecruitListBox",
                     *LongList = "CanvsRecruitList.RecruitListBox1";

}  // namespace

void GuildPosts::attach(MyConsortiaFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("CanvsRecruit");
    m_wealth = m_page->Find<D_EditBox>("InfoCanvs.ExpendEdit");
    m_wealth->setInputMaxLength(MostDigits);
    m_pager.attach(frame, m_page->Find<D_Canvas>("CanvsRecruitList.PageCanvs"),
                   RequestConsortiaRecruiMentInfo);
    onTap(m_page->Find("InfoCanvs.CheckCanvs"), frame, [this] { setUnchecked(!m_formUnchecked); });
    onTap(m_page->Find("InfoCanvs.RecruitBtnCanvs"), frame, [this] { publish(); });
    m_tip.attach(frame, "CanvasInfo", "MenuShade");
    onTap(
        m_tip.canvas(), frame, [this] { hideTip(); }, Silent);
}

void GuildPosts::setText() {
    const std::pair<const char*, uint32_t> texts[] = {{"ExpendLabel", TextWealth},
                                                      {"NoReviewLabel", TextUnchecked},
                                                      {"TipLabel", TextHint},
                                                      {"RecruitBtnCanvs.Label", TextPublish}};
    for (auto [label, text] : texts) m_page->SetText(std::string("InfoCanvs.") + label, text);
    auto* tip = m_frame->get<D_Canvas>("CanvasInfo");
    tip->SetText("TitleLabel", TextOwnPost);
    tip->SetText("WealthTitleLabel", TextSpent);
    tip->SetText("IsCheckTitleLabel", TextUnchecked);
}

void GuildPosts::reset() {
    for (const char* list : {ShortList, LongList}) m_page->Find<D_ListBox>(list)->RemoveAll();
    m_ownPostTime.stop();
    m_posts.clear();
    m_pager.forget();
    showNumber(m_wealth, 0);
    hideTip();
}

void GuildPosts::open() {
    const bool leads = Guild::isLeader();
    m_frame->showPage(GuildPage::Posts);
    m_page->Show("InfoCanvs", leads);
    m_page->Show(ShortList, leads);
    m_page->Show(LongList, !leads);
    m_list = m_page->Find<D_ListBox>(leads ? ShortList : LongList);
    m_page->Show("CanvsRecruitList.LabelLoading", m_posts.empty());
    m_pager.ask(0);
}

void GuildPosts::DoRequestConsortiaRecruiMentInfo() {
    if (m_list) m_pager.ask(m_list->Count() > 1 ? m_pager.page() : m_pager.page() - 1);
}

// --- The board

void GuildPosts::AppendItems_Recruit(const MSG_RESP_CONSORTIA_RECRUITMENT_INFO& m) {
    if (!m_list) return;
    m_pager.answered(m.page, Pager::pagesFor(m.total));
    m_spent = m.spent;
    m_postUnchecked = m.unchecked == 1;
    showNumber(m_wealth, m.spent);
    setUnchecked(m_postUnchecked);
    m_page->Show("CanvsRecruitList.LabelLoading", false);
    m_ownPostTime.stop();
    m_list->RemoveAll();
    m_posts.clear();
    for (const GuildPost& post : arrived(m, m.posts, m.count)) {
        m_posts[post.guildId] = post;
        showPost(m_list->Append()->Find<D_Canvas>("ItemCanvs"), post, m.seconds);
    }
}

void GuildPosts::showPost(D_Canvas* row, const GuildPost& post, int32_t ownPostSeconds) {
    const int32_t id = post.guildId;
    row->setTag(id);
    const bool isOwn = Guild::isMember() && id == Guild::record().guildId, leads = Guild::isLeader();
    showGuild(row, {.guild = GuildToJoin::of(post), .name = post.name, .banner = post.banner});
    row->Show("JionCanvs", !isOwn && !leads);
    row->Show("ViewCanvs", !isOwn);
    row->Show("TimeLeftCanvs", isOwn);
    row->Show("ManagerCanvs", leads);
    row->SetText("ManagerCanvs.TitleLabel", TextWealth);
    row->SetText("ManagerCanvs.LabelNum", std::to_string(post.spent));
    onTap(row->Find("JionCanvs"), m_frame, [=, this] { join(id); });
    const auto view = [=, this] { isOwn ? m_frame->openOwnGuild() : RequestConsortiaInfo(id); };
    onTap(row->Find("ViewCanvs"), m_frame, view);
    onTap(row, m_frame, view);
    if (!isOwn) return;
    auto* info = row->Find("TimeLeftCanvs.InfoImg");
    onTap(info, m_frame, [=, this] { showTip(info); });
    m_ownPostTime.attach(row->Find<D_Label>("TimeLeftCanvs.TxtLabel"),
                         [](int64_t left) { return FormateTimeTrim(left); });
    m_ownPostTime.start(ownPostSeconds);
}

void GuildPosts::join(int32_t guildId) {
    const auto post = m_posts.find(guildId);
    if (post == m_posts.end()) return;
    m_appliedTo = guildId;
    constexpr bool fromPost = true;
    Guild::join(GuildToJoin::of(post->second), fromPost);
}

void GuildPosts::markFull() {
    if (const auto post = m_posts.find(m_appliedTo); post != m_posts.end())
        post->second.members = post->second.maxMembers;
    refreshJoinButtons();
}

void GuildPosts::showTip(D_Control* beside) {
    D_Canvas* tip = m_tip.canvas();
    const D_Canvas* window = tip->GetCanvas();
    if (!window) return;
    tip->SetText("WealthLabel", std::to_string(m_spent));
    tip->SetText("IsCheckLabel", m_postUnchecked ? TextYes : TextNo);
    const engine::Size size = beside->getContentSize();
    // The tip opens towards the middle of the window, also in languages that are read from right to left.
    const float edge = IsArial() ? size.width : 0;
    const engine::Point place = window->toLocal(beside->toWorld({edge, size.height / 2}));
    tip->setPosition(IsArial() ? place.x : place.x - float(tip->Width()), place.y - float(tip->Height()) / 2);
    m_tip.show();
}

// --- The guild's own post

void GuildPosts::setUnchecked(bool unchecked) {
    m_formUnchecked = unchecked;
    m_page->Show("InfoCanvs.CheckCanvs.ImgChk", unchecked);
}

void GuildPosts::publish() {
    const std::string typed = m_wealth->GetText();
    const int32_t wealth = std::atoi(typed.c_str());
    if (!Guild::isLeader()) return;
    if (!typed.empty() && typed != std::to_string(wealth)) return say(TextNoNumber);
    if (wealth < guildTables().guildCosts().AdvConsumption) return say(Texts::ClubCantPay);
    if (playerGuild->postTime() > 0)
        AlertFrame::Instance()->Show(AlertReplaceGuildPost, {wealth, m_formUnchecked}, m_frame);
    else
        MyConsortiaRecruitAlertFrame::Instance()->ShowCheck(wealth, m_formUnchecked);
}
