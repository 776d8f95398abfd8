#include "Classes/UI/Camp/CampBossFrame.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Camp/CampLook.h"
#include "Classes/UI/Camp/CampPopFrame.h"
#include "Classes/UI/Camp/CampRankFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextRanks = 31755,
    TextNotOpen = 34334,
    TextNoneLeft = 34355,
    TextNextSeason = 34874,
    TextBest = 36531,
    TextSettled = 36535,
    TextBuyChallenge = 117054,
    TextTitle = 125647,
    TextSeason = 125648,
    TextStrongFolk = 125649,
    TextFolkBonus = 125650,
    TextStrongHeroes = 125651,
    TextHeroBonus = 125652,
    TextBuff = 125656,
    TextRestsUntil = 125665,
    TextResting = 125666,
    TextBuffTooLate = 125669
};
constexpr int NoBonus = 100;  // percent
const std::string Left = "InfoCanvs.LeftCanvs.", Middle = "InfoCanvs.BaseCanvs.",
                  Bottom = "InfoCanvs.BottomCanvs.";

const MSG_RESP_CAMP_BOSS_SEASON_INFO& info() { return playerCamp->seasonInfo(); }
int purchasesLeft() { return std::max(dungeonTables().campBossPurchases() - info().bought, 0); }

// Whether the boss can be fought. If not, tells the player why: with the text `closed`, unless the boss only
// rests.
bool checkOpen(uint32_t closed) {
    if (playerCamp->IsBossOpen()) return true;
    say(playerCamp->season() == Player_Camp::Resting ? TextResting : closed);
    return false;
}

}  // namespace

void CampBossFrame::_initUI() {
    FormBase::_initUI();
    m_about.attach(this, "InfoCanvs.BossInfoCanvas", "InfoCanvs.InfoShade");
    m_story.attach(get<D_Canvas>("InfoCanvs.BossInfoCanvas"),
                   {.label = "CommentLabel", .text = "ScrollLabContent"});
    onClick("BtnHelp", [this] { InfoHelpFrame::Instance()->Show(this, HelpCampBoss); });
    onClick(Left + "InfoImg", [this] { showBossInfo(); });
    onClick(Bottom + "Team", [this] { openTeam(); });
    onClick(Bottom + "Challenge", [this] { challenge(); });
    onClick(Bottom + "Buff", [this] { openBuff(); });
    for (const std::string& ranks : {Bottom + "Rank", std::string("PodiumCanvs.RankImg")})
        onClick(ranks, [] { CampRankFrame::Instance()->Show(CampRankFrame::Boss); });
}

void CampBossFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText(Middle + "labeTitle1", TextStrongFolk);
    setText(Middle + "labeTitle2", TextStrongHeroes);
    setText(Bottom + "Rank.label", TextRanks);
    setText(Bottom + "Team.label", Texts::Lineup);
    setText("PodiumCanvs.TimeTitle", TextSettled);
    setText("PodiumCanvs.Label", TextBest);
}

void CampBossFrame::_initData() {
    FormBase::_initData();
    Refresh();
    RequestCampBossSeasonInfo();
}

void CampBossFrame::Refresh() {
    if (!IsShow()) return;
    switch (playerCamp->season()) {
        case Player_Camp::Open:
        case Player_Camp::Resting: return ChangeTab(Info);
        case Player_Camp::Podium:
        case Player_Camp::PodiumWithRanks: return ChangeTab(Podium);
        case Player_Camp::Unknown:
        case Player_Camp::Shut: return ChangeTab(m_tab);
    }
}

void CampBossFrame::ChangeTab(E_CampBossFrameTab tab) {
    m_tab = tab;
    m_about.hide();
    show("InfoCanvs", tab == Info);
    show("PodiumCanvs", tab == Podium);
    if (tab == Info)
        showInfo();
    else
        showPodium();
    showTime();
}

void CampBossFrame::showTime() {
    if (!IsShow()) return;
    const std::string time = FormateTimeTrim(int64_t(playerCamp->secondsLeft()), 2);
    if (m_tab == Info) return setText(Middle + "time", time);
    const auto now = playerCamp->season();
    const bool isBetweenSeasons = now == Player_Camp::Podium || now == Player_Camp::PodiumWithRanks;
    show("PodiumCanvs.TimeTitle", isBetweenSeasons);
    setText("PodiumCanvs.time", isBetweenSeasons ? time : std::string());
}

// --- While the boss can be fought

void CampBossFrame::showInfo() {
    const T_HeroCamp* own = heroCampTables().GetHeroCampInfo(uint16_t(playerCamp->bossRace()));
    const T_HeroCamp* stronger = playerCamp->GetBossReCamp();
    if (!own || !stronger) return;
    setPicture(Left + "Img", own->Icon_a);
    setText(Left + "NameCanvs.Name", uint32_t(own->NameID));
    // The servers count the boss's level in steps of ten.
    setText(Left + "LvlCanvs.Lvl", std::to_string(std::max(info().level * 10, 1)));
    PlayBreathingAnim(get(Left + "Img"));

    uint32_t timeTitle = TextNextSeason;
    if (playerCamp->season() == Player_Camp::Open) timeTitle = TextSeason;
    if (playerCamp->season() == Player_Camp::Resting) timeTitle = TextRestsUntil;
    setText(Middle + "TimeTitle", timeTitle);
    setText(Middle + "campadd", formatText(GetTextInfo(TextFolkBonus), info().raceBonus - NoBonus));
    setText(Middle + "heroadd", formatText(GetTextInfo(TextHeroBonus), int(info().heroBonus) - NoBonus));
    setPicture(Middle + "imgCamp", stronger->Icon_s);
    setText(Middle + "labeCamp", uint32_t(stronger->NameID));
    showHeroes();
    showButtons();
}

void CampBossFrame::showHeroes() {
    const auto families = Message::entries(info().heroes, info().heroCount);
    std::vector<int> familiesInTeam;
    for (int32_t id : CampTeams::forBoss())
        familiesInTeam.push_back(ownHero(uint32_t(id))->GetHeroInfo()->Mark);
    auto* list = get<D_ListBox>(Middle + "HeroListBox");
    if (list->Count() != int(families.size())) list->Build(int(families.size()));
    for (int i = 0; i < list->Count(); ++i) {
        const uint16_t family = families[size_t(i)];
        const T_HeroInfo* kind = Player_HeroFate::GetHeroInfoByHeroMark(family);
        if (!kind) continue;
        auto* cell = list->Data(i)->Find<D_Canvas>("HeroCanvs");
        SetHeroBkgByRace(cell->Find<D_Image>("HeadBkImg"), kind->Race);
        cell->SetPicture("HeroImg", kind->Icon_s);
        cell->Show("SelectImg", std::ranges::count(familiesInTeam, family) > 0);
    }
}

void CampBossFrame::showButtons() {
    const bool open = playerCamp->IsBossOpen();
    const auto setGrey = [this](const char* button, bool grey) {
        get<D_Image>(Bottom + button + ".bkg")->SetGray(grey);
    };

    const CampBuff held(info().buff);
    constexpr const char* noBuff = "ui/res/button/btn_120_107.png";
    setPicture(Bottom + "Buff.bkg", held ? held.picture() : noBuff);
    setText(Bottom + "Buff.label", held ? held.level() : GetTextInfo(TextBuff));
    setGrey("Buff", !held && !open);

    constexpr uint32_t lastShown = 4000;
    const uint32_t rank = info().rank;
    setText(Bottom + "Rank.Num",
            rank && rank <= lastShown ? std::to_string(rank) : formatText("%d+", lastShown));
    setGrey("Team", !open);

    // Once the day's attempts are used up, the button buys further ones.
    const bool hasAttempt = info().attempts > 0;
    setText(Bottom + "Challenge.label", hasAttempt ? Texts::Fight : TextBuyChallenge);
    show(Bottom + "Challenge.plus", !hasAttempt);
    setText(Bottom + "Challenge.times",
            hasAttempt ? formatText("%d/%d", info().attempts, dungeonTables().campBossAttempts())
                       : formatText("%d/%d", purchasesLeft(), dungeonTables().campBossPurchases()));
    setGrey("Challenge", !open || (!hasAttempt && !purchasesLeft()));
}

void CampBossFrame::showBossInfo() {
    if (m_about.isShown()) return m_about.hide();
    const T_CampBossInfo* row = dungeonTables().GetCampBossInfo(int32_t(info().boss));
    if (!row) return;
    m_about.show();
    m_story.SetText(GetTextInfo(uint32_t(row->TextId)));
}

// --- Buttons

void CampBossFrame::openTeam() {
    m_about.hide();
    if (checkOpen(TextNotOpen)) Screens::show("CampBossTeamFrame");
}

void CampBossFrame::challenge() {
    m_about.hide();
    if (!checkOpen(TextNotOpen)) return;
    if (CampTeams::forBoss().empty()) {
        say(Texts::NoLineup);
        return openTeam();
    }
    if (info().attempts) return CampTeams::setOutToBoss();
    if (!purchasesLeft()) return say(TextNoneLeft);
    PayAlertFrame::Instance()->DoPay(PayCredits, dungeonTables().GetCampBuffBuyNumPrice(info().bought),
                                     PayCampBossAttempts, {}, this);
}

void CampBossFrame::openBuff() {
    m_about.hide();
    const auto open = [this](CampPopFrame::E_CampPopFrameTab tab, int buff) {
        SetPopFrame(CampPopFrame::Instance());
        CampPopFrame::Instance()->Show(tab, buff);
    };
    if (info().buff) return open(CampPopFrame::ReturnBuff, int(info().buff));
    if (!checkOpen(Texts::ClosedNow)) return;
    if (!info().attempts) return say(TextBuffTooLate);
    open(CampPopFrame::BuyBuff, CampPopFrame::FirstBuff);
}

// --- Between two seasons

void CampBossFrame::showPodium() {
    const MSG_RESP_FRONT_RANK* best = playerRacing->GetFrontRank(FrontCampBoss);
    constexpr int places = 3;
    for (int place = 0; place < places; ++place) {
        auto* canvas = get<D_Canvas>(formatText("PodiumCanvs.Rank%d", place));
        const bool taken = best && place < best->count;
        for (const char* part : {"ValueLabel", "BossImg", "BossLabel"}) canvas->Show(part, taken);
        if (!taken) {
            canvas->SetText("Name", Texts::NobodyYet);
            continue;
        }
        const auto& entry = best->entries[place];
        canvas->SetText("Name", text(entry.name));
        canvas->SetText("ValueLabel", formatText(GetTextInfo(Texts::DamageDone), amountText(entry.value)));
        canvas->SetPicture("BossImg", floorSilhouette(playerCamp->bossRace()));
        canvas->SetText("BossLabel", timesText(entry.number));
    }
    show("PodiumCanvs.RankImg", playerCamp->season() == Player_Camp::PodiumWithRanks);
}
