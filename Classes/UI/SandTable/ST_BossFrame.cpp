#include "Classes/UI/SandTable/ST_BossFrame.h"

#include <cmath>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/UI/HeroTeams/HeroTeamFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using namespace SandTableRules;

namespace {

enum : uint32_t {
    TextAlone = 34426,
    TextBoss = 34429,
    TextSkills = 34431,
    TextEnter = 34432,
    TextNobody = 34435,
    TextRewards = 34436
};
constexpr int BattlePower = 12;  // number of the text that explains the battle power, as for resources
const std::string info = "CanvasMain.InfoCanvs.";

SandTableEvents& events() { return GetPuzzlePlayer()->events(); }
std::string timeText(float seconds) { return FormateTime(int64_t(std::ceil(seconds)), FormateSeconds); }

// Return the bar and the picture for one of the free attacks.
D_Progress* attackBar(const BaseFrame& frame, int i) {
    return frame.get<D_Progress>(formatText("CanvasMain.CountCanvs.CountProgress%d", i + 1));
}
std::string attackPicture(int i) { return formatText("CanvasMain.CountCanvs.LightSwordImg%d", i + 1); }

}  // namespace

void ST_BossFrame::_initUI() {
    FormBase::_initUI();
    onClick(info + "CanvasEnter", [this] {
        if (SandTableBattles::hasLineup()) turnTo(FriendsPage);
    });
    onClick("BackImg", [this] { turnTo(BossPage); });
    onClick("CanvsMember.PageCanvs.ChallengeCanvs.ChallengeBtn", [this] { challenge(); });
    m_alone.attach(this, "CanvasPop", "ShadeBg");
    onClick("CanvasPop.CanvasMain.SubMitCanvas", [this] { attack(); });
    onClick("CanvasPop.CanvasMain.InviteCanvas", [this] { m_alone.hide(); });
    for (int i = 0; i < BossAttacks; ++i) attackBar(*this, i)->SetMaximum(BossAttackSeconds);
}

void ST_BossFrame::_setText() {
    FormBase::_setText();
    setText(info + "SkillCanvs.Title", TextSkills);
    setText(info + "AwardIntro", TextRewards);
    setText(info + "CanvasEnter.TimeLabel", TextEnter);
    setText("CanvsMember.PageCanvs.ChallengeCanvs.ChallengeBtn.TxtLabel", Texts::Fight);
    setText("CanvsMember.NoMember.Label", TextNobody);
    setText("CanvasPop.TitleLabel", Texts::OneMoment);
    setText("CanvasPop.CanvasMain.TipLabel", TextAlone);
    setText("CanvasPop.CanvasMain.InviteCanvas.Label", Texts::Cancel);
    setText("CanvasPop.CanvasMain.SubMitCanvas.Label", Texts::Ok);
}

void ST_BossFrame::_initData() {
    FormBase::_initData();
    m_helper = 0;
    turnTo(BossPage);
}

void ST_BossFrame::turnTo(E_STBossFrameTab page) {
    m_page = page;
    m_alone.hide();
    SetTitle(GetTextInfo(page == BossPage ? TextBoss : Texts::Friends));
    show("CanvasMain", page == BossPage);
    show("CanvsMember", page == FriendsPage);
    show("BackImg", page == FriendsPage);
    if (page == BossPage) return showBoss();
    get<D_ListBox>("CanvsMember.MemberListBox")->RemoveAll();
    show("CanvsMember.LabelLoading");
    show("CanvsMember.NoMember", false);
    RequestBossInviteFriend();
}

// --- The boss

void ST_BossFrame::showBoss() {
    PlayBreathingAnim(get("CanvasMain.BossCanvs.BossImg"));
    const T_ST_Boss* boss = StaticDB_ST::Instance()->GetSTBossInfo(events().boss().id);
    constexpr size_t lines = 2;
    for (size_t i = 0; i < lines; ++i) {
        const std::string line = formatText("%sSkillCanvs.Intro%d", info, int(i) + 1);
        const bool isThere = boss && i < boss->texts.size();
        show(line, isThere);
        if (isThere) setText(line, uint32_t(boss->texts[i]));
    }
    if (const T_HeroInfo* look = boss ? heroTables().GetHeroInfo(uint16_t(boss->monster)) : nullptr)
        setPicture("CanvasMain.BossCanvs.BossImg", look->Icon_a);
    RefreshHp();
    Update();
}

void ST_BossFrame::RefreshHp() {
    const auto& boss = events().boss();
    if (!layout() || boss.maxHP <= 0) return;
    const std::string place = "CanvasMain.BossCanvs.CanvasTime.";
    auto* bar = get<D_Progress>(place + "HpPro");
    bar->SetMaximum(boss.maxHP);
    bar->SetContentValue(boss.hp);
    setText(place + "HpLabel_Sum", formatText("/%d", boss.maxHP));
    setText(place + "HpLabel_Cur", std::to_string(boss.hp));
}

void ST_BossFrame::Update() {
    if (!IsShow()) return;
    if (events().bossSeconds() <= 0) return Close();
    if (m_page == FriendsPage) {
        // Until the friends have arrived, the page shows that they are loading.
        if (!events().GetInvitedFriend().empty()) RefreshFriend();
        return;
    }
    setText("CanvasMain.BossCanvs.CanvasTime.LabelTime", timeText(events().bossSeconds()));
    RefreshTime();
}

void ST_BossFrame::Refresh() {
    RefreshTime();
    RefreshHp();
    RefreshFriend();
}

void ST_BossFrame::RefreshTime() {
    if (!IsShow()) return;
    const int free = events().boss().attacks;
    // The bars of free attacks are full, the next one is growing, and the others are empty.
    for (int i = 0; i < BossAttacks; ++i) {
        int value = 0;
        if (i < free) value = BossAttackSeconds;
        if (i == free) value = std::max(BossAttackSeconds - int(events().attackSeconds()), 0);
        attackBar(*this, i)->SetContentValue(value);
        show(attackPicture(i), i < free);
    }
}

// --- Friends who help

void ST_BossFrame::RefreshFriend() {
    if (!IsShow() || m_page != FriendsPage) return;
    auto friends = events().GetInvitedFriend();  // first those who can help soonest
    std::stable_sort(friends.begin(), friends.end(), [](const SandTableFriend& a, const SandTableFriend& b) {
        return events().secondsToHelp(a.user) < events().secondsToHelp(b.user);
    });
    show("CanvsMember.LabelLoading", false);
    show("CanvsMember.NoMember", friends.empty());
    auto* list = get<D_ListBox>("CanvsMember.MemberListBox");
    if (size_t(list->Count()) != friends.size()) list->Build(int(friends.size()));
    for (size_t i = 0; i < friends.size(); ++i) {
        auto* row = list->Data(int(i))->Find<D_Canvas>("ItemCanvs");
        row->SetText("CanvasName.NameLabel", text(friends[i].name));
        row->SetText("BattlePowerCanvas.LabelNum", std::to_string(friends[i].power));
        showFriend(row, friends[i].user);
    }
}

void ST_BossFrame::showFriend(D_Canvas* row, int64_t helper) {
    const float rest = events().secondsToHelp(helper);  // seconds until the friend can help again
    row->Show("CheckCanvs", rest <= 0);
    row->Show("CheckCanvs.ImgChk", m_helper == helper);
    row->Show("ColdTime", rest > 0);
    row->SetText("ColdTime", timeText(rest));
    auto* power = row->Find("BattlePowerCanvas.Img");
    power->setTag(BattlePower);
    if (rebindFor(power, BattlePower)) onClick(power, &ST_BossFrame::_IconClick, Silent);
    onTapFor(helper, row->Find("CheckCanvs"), this, [this, helper] {
        m_helper = m_helper == helper ? 0 : helper;
        RefreshFriend();
    });
    onTapFor(helper, row->Find("CanvasName"), this, [this, helper] {
        if (events().GetFrdLine(helper).empty())
            RequestBossFriendLineUp(helper);
        else
            showLineup(helper);
    });
}

void ST_BossFrame::showLineup(int64_t helper) {
    if (IsShow()) HeroTeamFrame::Instance()->ShowFriendTeam(helper, this);
}

// --- The fight

void ST_BossFrame::challenge() {
    if (m_helper)
        attack();
    else
        m_alone.show();
}

void ST_BossFrame::attack() {
    m_alone.hide();
    if (events().boss().attacks) return SandTableBattles::AttackSandTableBoss(FreeAttack, m_helper);
    // Once the player has paid, `AttackBossByPay` is called.
    PayAlertFrame::Instance()->DoPay(PayCredits, BossAttackPrice, PaySandTableBoss, {}, this);
}

void ST_BossFrame::AttackBossByPay() { SandTableBattles::AttackSandTableBoss(PaidAttack, m_helper); }
