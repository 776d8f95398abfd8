/*
 * Writes the records of guilds and members into widgets, which it finds by name inside a given row
 * or card. The free functions keep no state, so they can fill a row again at any time; `showGuild`
 * builds a whole row out of the smaller ones. `BannerView` and `GuildCard` remember their widgets
 * and need `attach` before they show anything. Both versions of `GuildCard::show` go through
 * `showSummary` and `showSeason`, so a guild looks the same to members and to other players.
 */
#include "Classes/UI/Guild/GuildLook.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextLeader = 36099,
    TextSeason = 36234,
    TextNothingYet = 36235,
    TextBoss = 36236,
    TextBattle = 36237,
    TextTerritory = 36238,
    TextNotice = 115002,
    TextNeededPower = 115085,
    TextHasKnocked = 992509
};

constexpr int Glint = 22, Light = 23;  // effects of a banner that costs sparks
constexpr int LastBossWithFace = 3;    // later bosses have pictures of another kind

// Boss 3 gives "icon/hero/573_s.png", boss 4 gives "ui/res/Consortia/ico_boss_4.png".
std::string bossPicture(int boss) {
    return formatText(boss <= LastBossWithFace ? "icon/hero/57%d_s.png" : "ui/res/Consortia/ico_boss_%d.png",
                      boss);
}

}  // namespace

void showBanner(D_Image* picture, int banner) {
    const T_CorpsBannerInfo* row = guildTables().GetCorpsBannerInfo(banner);
    // With no row in the table, the picture keeps its old image but is hidden.
    picture->setVisible(row);
    if (row) picture->SetImage(row->ImageIcon);
}

void BannerView::show(int banner) {
    m_banner = banner;
    // The old glow ends before anything else is shown. Otherwise a free banner would keep the glow
    // of the one before it, and showing a banner twice would add the effects twice.
    m_glow.stop();
    showBanner(m_picture, banner);
    const T_CorpsBannerInfo* row = guildTables().GetCorpsBannerInfo(banner);
    // A price below 1 means that the banner is free, and a free banner has no glow.
    if (!row || row->Cash < 1) return;
    m_glow.add(Glint, m_picture);
    // Around a small banner, this light would cover the rows beside it.
    constexpr float largeEnough = 80;
    // Both sides of the comparison are in scaled units, so the limit fits every scale of the
    // interface. A picture exactly at the limit still gets the light.
    if (m_picture->getContentSize().width >= uiScaled(largeEnough)) m_glow.add(Light, m_picture);
}

void showMemberCount(D_Canvas* row, int members, int maxMembers) {
    row->SetText("MemberCanvas.LabelNum", formatText("%d/%d", members, maxMembers));
}

void showJob(D_Canvas* row, uint8_t job, int32_t merit) {
    // An office goes before any title: for the leader and his vice, `merit` isn't looked at.
    if (job == JobLeader || job == JobVice) {
        row->SetText("JobLabel", job == JobLeader ? TextLeader : Texts::ViceLeader);
        row->SetPicture("JobImg",
                        job == JobLeader ? "icon/Corps/president.png" : "icon/Corps/vicePresident.png");
        return;
    }
    const T_ConsortiaJob* title = guildTables().GetConsortiaJob(merit);
    // If no title fits the merit, label and picture are set to empty, so that a row filled again
    // doesn't keep the old ones.
    row->SetText("JobLabel", title ? GetTextInfo(uint32_t(title->NameID)) : "");
    row->SetPicture("JobImg", title ? title->JobImage : "");
}

// The number shown is the contribution, while the title is chosen by `merit()`.
void showMember(D_Canvas* row, const MSG_RESP_CONSORTIAMEMBER_TEMP& member) {
    row->SetText("NameLabel", text(member.name));
    row->SetText("BattlePowerCanvas.LabelNum", std::to_string(member.battlePower));
    row->SetText("WealthCanvas.LabelNum", std::to_string(member.contribution));
    showJob(row, member.job, member.merit());
}

void showNumber(D_EditBox* box, int64_t number) {
    box->SetTip("0");
    // 250 is written as "250"; 0 leaves the box empty, so that the hint can be seen.
    box->SetText(number ? std::to_string(number) : "");
}

void showNeededPower(D_Canvas* row, int power) {
    row->SetText("LimitBattlePowerCanvas.TitleLabel", TextNeededPower);
    row->SetText("LimitBattlePowerCanvas.LabelNum", std::to_string(power));
}

// `shown.name` is a reference to the array in the caller's record, so that record must live until
// this call returns.
void showGuild(D_Canvas* row, const GuildRow& shown) {
    showBanner(row->Find<D_Image>("MarkImg"), shown.banner);
    row->SetText("NameLabel", text(shown.name));
    showMemberCount(row, shown.guild.members, shown.guild.maxMembers);
    showNeededPower(row, shown.guild.neededPower);
    showJoinButton(row->Find<D_Canvas>("JionCanvs"), shown.guild);
    row->SetText("ViewCanvs.Label", Texts::Visit);
}

void showJoinButton(D_Canvas* button, const GuildToJoin& guild) {
    const bool waits = playerGuild->hasAppliedTo(guild.id);
    // The casts give both branches of the condition the same type, since the two texts come from
    // different enums.
    button->SetText("Label", waits ? uint32_t(TextHasKnocked) : uint32_t(Texts::Join));
    // After an application the button is grey and says so; if only `refusal` objects, it is grey
    // but still reads as the button to join.
    button->SetGray(waits || Guild::refusal(guild));
}

// --- The card

void GuildCard::attach(BaseFrame* frame, const std::string& canvas) {
    // The paths used by the other methods start at this canvas, not at the frame.
    m_card = frame->get<D_Canvas>(canvas);
    m_banner.attach(m_card->Find<D_Image>("InfoCanvs.MarkImg"));
    m_notice.attach(m_card, {.label = "ProclaimLabel", .text = "ProclaimScrollLabTip"});
}

void GuildCard::setText() {
    m_card->SetText("ProclaimTitleLabel", TextNotice);
    const std::pair<const char*, uint32_t> texts[] = {
        {"BattleInfoTitleLabel", TextSeason}, {"AtkNumLabel", TextBoss},
        {"BattleLabel", TextBattle},          {"TerritoryLabel", TextTerritory},
        {"BossTipLabel", TextNothingYet},     {"BattleTipLabel", TextNothingYet},
        {"TerritoryTipLabel", TextNothingYet}};
    // The labels all lie in "BattleCanvs", so the table leaves that part of the path out.
    for (auto [label, text] : texts) m_card->SetText(std::string("BattleCanvs.") + label, text);
}

// The two record types only share the names of their fields, hence a template. Its body can stay
// in this file because both callers are here.
template <class Record>
void GuildCard::showSummary(const Record& guild) {
    auto* info = m_card->Find<D_Canvas>("InfoCanvs");
    m_banner.show(guild.banner);
    info->SetText("NameLabel", text(guild.name));
    info->SetText("BattleCanvas.LabelNum", std::to_string(guild.battlePower));
    info->SetText("RankCanvas.LabelNum", std::to_string(guild.rank));
    setWealth(guild.wealth);
    showMemberCount(info, guild.members, guild.maxMembers);
}

void GuildCard::setWealth(int32_t wealth) {
    m_card->SetText("InfoCanvs.WealthCanvas.LabelNum", std::to_string(wealth));
}

void GuildCard::show(const MSG_RESP_CONSORTIAMYSELF& guild) {
    showSummary(guild);
    setNotice(text(guild.notice));
    // The record of the player's own guild has these results as single fields; they are gathered
    // here so that both kinds of card share `showSeason`.
    showSeason({.boss = guild.boss,
                .battleScore = guild.battleScore,
                .territoryScore = guild.territoryScore,
                .territoryRank = guild.territoryRank,
                .battleRank = guild.battleRank,
                .flameRank = guild.flameRank});
}

// This record doesn't set the notice; `setNotice` has to do that.
void GuildCard::show(const MSG_RESP_RANKCONSORTIA_TEMP& guild, const GuildSeason& season) {
    showSummary(guild);
    showSeason(season);
}

// Shows the guild's results. If one is missing, a text says so.
void GuildCard::showSeason(const GuildSeason& season) {
    auto* card = m_card->Find<D_Canvas>("BattleCanvs");
    card->Show("BossCanvs", season.boss > 0);
    card->Show("BossTipLabel", season.boss <= 0);
    // Set only for a real boss: for 0, `bossPicture` would return the path "icon/hero/570_s.png".
    if (season.boss > 0) card->SetPicture("BossCanvs.AtkBossImg", bossPicture(season.boss));
    // The widgets' names are built from the battle's name: "Battle" gives "BattleCanvs",
    // "BattleTipLabel", "BattleCanvs.BattleRankLabel" and "BattleCanvs.BattleScoreLabel". Widgets
    // for another battle must follow the same pattern.
    const auto showRank = [card](const std::string& battle, int rank, int score) {
        card->Show(battle + "Canvs", rank > 0);
        card->Show(battle + "TipLabel", rank == 0);
        card->SetText(battle + "Canvs." + battle + "RankLabel", std::to_string(rank));
        card->SetText(battle + "Canvs." + battle + "ScoreLabel", std::to_string(score));
    };
    showRank("Battle", season.battleRank, season.battleScore);
    showRank("Territory", season.territoryRank, season.territoryScore);
}
