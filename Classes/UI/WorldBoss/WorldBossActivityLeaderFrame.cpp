#include "Classes/UI/WorldBoss/WorldBossActivityLeaderFrame.h"

#include "Classes/Data/EventTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/GuildBoss/ProtectorSign.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextAbout = 34431,
    TextHeroes = 44202,
    TextBest = 110056,
    TextTimeUp = 110150,
    TextBeaten = 993211,
    TextGetReady = 993212
};
const std::string bossInfo = "CanvasPage_Main.InfoRight.", heroPage = "CanvasPage_Hero.";

WorldBossMgr& boss() { return *WorldBossMgr::Instance(); }

}  // namespace

void WorldBossActivityLeaderFrame::_initUI() {
    WorldBossActivityFrame::_initUI();
    m_team.attach(
        this, {.list = heroPage + "CanvsBottom.HeroListBox", .filter = heroPage + "FilterCanvs.FilterBtn"},
        HeroPicker::slotsOf(get<D_ListBox>(heroPage + "CanvsTop.SelectedListBox"),
                            int(WorldBossMgr::MostHeroes)),
        {.limit = WorldBossMgr::MostHeroes, .inOrder = true});
    m_team.onChanged([this] { showTeam(); });
    m_about.attach(this, "CanvasPage_Main.BossInfoCanvas", "CanvasPage_Main.InfoShade");
    m_story.attach(get<D_Canvas>("CanvasPage_Main.BossInfoCanvas"),
                   {.label = "CommentLabel", .text = "ScrollLabContent"});
    onClick(bossInfo + "CanvasTop.InfoImg", [this] { m_about.show(); });
    onClick("BackImg", [this] { turnTo(BossPage); });
    onChallenge(bossInfo + "SelectHero", [this] { turnTo(HeroPage); });
    onChallenge(heroPage + "CanvasStart", [this] {
        m_team.save(LocalWorldBoss);  // the request reads the saved heroes
        boss().DoRequestWorldBossLegionStart();
    });
    offerTicket(bossInfo + "UseProItemCavs", GrumbleTicket);
}

void WorldBossActivityLeaderFrame::_setText() {
    WorldBossActivityFrame::_setText();
    setText(bossInfo + "CanvasTop.Label", TextAbout);
    setText(bossInfo + "CanvasBottom.Label", TextBest);
    setText(bossInfo + "SelectHero.Label", TextGetReady);
    setText(heroPage + "CanvasStart.Label", Texts::FightNow);
}

void WorldBossActivityLeaderFrame::_initData() {
    m_team.open(WorldBossMgr::leaderHeroes());
    turnTo(BossPage);
    WorldBossActivityFrame::_initData();
}

void WorldBossActivityLeaderFrame::_doClose() {
    m_team.save(LocalWorldBoss);
    WorldBossActivityFrame::_doClose();
}

void WorldBossActivityLeaderFrame::turnTo(Page page) {
    m_about.hide();
    show("BackImg", page == HeroPage);
    show("LeftCanvas", page == BossPage);
    show("CanvasPage_Main", page == BossPage);
    show("CanvasPage_Hero", page == HeroPage);
}

void WorldBossActivityLeaderFrame::showActivity() {
    const T_WB_Leader* leader = worldTables().GetWorldBossLeaderRes(boss().info().leader);
    if (!boss().info().leaderIsOpen || !leader) return Close();
    std::string about;
    for (int32_t text : leader->BossText)
        if (text > 0) about += (about.empty() ? "" : "\n") + std::string(GetTextInfo(uint32_t(text)));
    setText(bossInfo + "CanvasTop.BossText", about);
    setPicture(bossInfo + "CanvasTop.BossImg", leader->BossIcon);
    m_story.SetText(GetTextInfo(uint32_t(leader->BossText1)));
    setText(bossInfo + "CanvasBottom.RankValue",
            WorldBossMgr::FormatThousandsSeparator(boss().self().leaderDamage));
    setText(bossInfo + "CanvasBottom.BossLabel",
            formatText(GetTextInfo(TextBeaten), timesText(boss().self().leaderKills)));
    showTeam();
}

void WorldBossActivityLeaderFrame::showTeam() {
    const int chosen = int(m_team.chosen().size());
    setText(heroPage + "CanvsTop.CanvasRight.NumLabel",
            nameAndCount(GetTextInfo(TextHeroes), chosen, WorldBossMgr::MostHeroes));
    showProtector(get<D_Canvas>(heroPage + "CanvsTop.CanvasRight.CanvasProtector"), m_team.heroes());
    const std::string start = heroPage + "CanvasStart";
    enable(start, chosen);
    if (boss().whyNotNow(WBLeader)) get<D_Image>(start + ".bkg")->SetGray(true);  // a tap shows why
}

void WorldBossActivityLeaderFrame::Update() {
    WorldBossActivityFrame::Update();
    if (!IsShow()) return;
    // Shows the time that is left where other activities show the progress.
    const uint32_t left = boss().info().leaderSeconds;
    setText("LeftCanvas.ExpNumLabel", left ? FormateDateTime(left) : GetTextInfo(TextTimeUp));
}
