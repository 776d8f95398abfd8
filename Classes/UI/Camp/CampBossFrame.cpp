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
const std::string base = "InfoCanvs.BaseCanvs.", bottom = "InfoCanvs.BottomCanvs.";

const MSG_RESP_CAMP_BOSS_SEASON_INFO& season() { return playerCamp->seasonInfo(); }
int purchasesLeft() { return std::max(dungeonTables().campBossPurchases() - season().bought, 0); }

}  // namespace

void CampBossFrame::_initUI() {
    FormBase::_initUI();
    m_about.attach(this, "InfoCanvs.BossInfoCanvas", "InfoCanvs.InfoShade");
    m_story.attach(get<D_Canvas>("InfoCanvs.BossInfoCanvas"),
                   {.label = "CommentLabel", .text = "ScrollLabContent"});
    onClick("BtnHelp", [this] { InfoHelpFrame::Instance()->Show(this, HelpCampBoss); });
    onClick("InfoCanvs.LeftCanvs.InfoImg", [this] { showBossInfo(); });
    onClick(bottom + "Team", [this] { openTeam(); });
    onClick(bottom + "Challenge", [this] { challenge(); });
    onClick(bottom + "Buff", [this] { openBuff(); });
    for (const std::string& ranks : {bottom + "Rank", std::string("PodiumCanvs.RankImg")})
        onClick(ranks, [] { CampRankFrame::Instance()->Show(CampRankFrame::Boss); });
}

void CampBossFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText(base + "labeTitle1", TextStrongFolk);
    setText(base + "labeTitle2", TextStrongHeroes);
    setText(bottom + "Rank.label", TextRanks);
    setText(bottom + "Team.label", Texts::Lineup);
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
    Update(0);
}

void CampBossFrame::Update(float) {
    if (!IsShow()) return;
    const std::string left = FormateTimeTrim(int64_t(playerCamp->secondsLeft()), 2);
    if (m_tab == Info) return setText(base + "time", left);
    const auto now = playerCamp->season();
    const bool settles = now == Player_Camp::Podium || now == Player_Camp::PodiumWithRanks;
    show("PodiumCanvs.TimeTitle", settles);
    setText("PodiumCanvs.time", settles ? left : std::string());
}

// --- While the boss can be fought

void CampBossFrame::showInfo() {
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(season().race);
    const T_HeroCamp* stronger = playerCamp->GetBossReCamp();
    if (!camp || !stronger) return;
    const std::string left = "InfoCanvs.LeftCanvs.";
    setPicture(left + "Img", camp->Icon_a);
    setText(left + "NameCanvs.Name", uint32_t(camp->NameID));
    // The season counts the boss's level in steps of ten.
    setText(left + "LvlCanvs.Lvl", std::to_string(std::max(season().level * 10, 1)));
    PlayBreathingAnim(get(left + "Img"));

    const auto now = playerCamp->season();
    setText(base + "TimeTitle", now == Player_Camp::Open      ? TextSeason
                                : now == Player_Camp::Resting ? TextRestsUntil
                                                              : TextNextSeason);
    setText(base + "campadd", formatText(GetTextInfo(TextFolkBonus), season().raceBonus - NoBonus));
    setText(base + "heroadd", formatText(GetTextInfo(TextHeroBonus), int(season().heroBonus) - NoBonus));
    setPicture(base + "imgCamp", stronger->Icon_s);
    setText(base + "labeCamp", uint32_t(stronger->NameID));
    showHeroes();
    showButtons();
}

void CampBossFrame::showHeroes() {
    const auto families = Message::entries(season().heroes, season().heroCount);
    std::vector<int> chosen;
    for (int32_t id : CampTeams::forBoss()) chosen.push_back(ownHero(uint32_t(id))->GetHeroInfo()->Mark);
    auto* list = get<D_ListBox>(base + "HeroListBox");
    if (list->Count() != int(families.size())) list->Build(int(families.size()));
    for (int i = 0; i < list->Count(); ++i) {
        const uint16_t family = families[size_t(i)];
        const T_HeroInfo* kind = Player_HeroFate::GetHeroInfoByHeroMark(family);
        if (!kind) continue;
        auto* cell = list->Data(i)->Find<D_Canvas>("HeroCanvs");
        SetHeroBkgByRace(cell->Find<D_Image>("HeadBkImg"), kind->Race);
        cell->SetPicture("HeroImg", kind->Icon_s);
        cell->Show("SelectImg", std::ranges::count(chosen, family) > 0);
    }
}

void CampBossFrame::showButtons() {
    const bool open = playerCamp->IsBossOpen();
    const auto grey = [this](const std::string& button, bool on) {
        get<D_Image>(button + ".bkg")->SetGray(on);
    };

    const CampBuff held(season().buff);
    setPicture(bottom + "Buff.bkg", held ? held.picture() : "ui/res/button/btn_120_107.png");
    setText(bottom + "Buff.label", held ? held.level() : GetTextInfo(TextBuff));
    grey(bottom + "Buff", !held && !open);

    constexpr uint32_t lastNamed = 4000;
    const uint32_t rank = season().rank;
    setText(bottom + "Rank.Num",
            rank && rank <= lastNamed ? std::to_string(rank) : formatText("%d+", lastNamed));
    grey(bottom + "Team", !open);

    const bool free = season().attempts > 0;
    setText(bottom + "Challenge.label", free ? Texts::Fight : TextBuyChallenge);
    show(bottom + "Challenge.plus", !free);
    setText(bottom + "Challenge.times",
            free ? formatText("%d/%d", season().attempts, dungeonTables().campBossAttempts())
                 : formatText("%d/%d", purchasesLeft(), dungeonTables().campBossPurchases()));
    grey(bottom + "Challenge", !open || (!free && !purchasesLeft()));
}

void CampBossFrame::showBossInfo() {
    if (m_about.isShown()) return m_about.hide();
    const T_CampBossInfo* row = dungeonTables().GetCampBossInfo(int32_t(season().boss));
    if (!row) return;
    m_about.show();
    m_story.SetText(GetTextInfo(uint32_t(row->TextId)));
}

// --- Buttons

void CampBossFrame::openTeam() {
    m_about.hide();
    if (playerCamp->season() == Player_Camp::Resting) return say(TextResting);
    if (!playerCamp->IsBossOpen()) return say(TextNotOpen);
    Screens::show("CampBossTeamFrame");
}

void CampBossFrame::challenge() {
    m_about.hide();
    if (playerCamp->season() == Player_Camp::Resting) return say(TextResting);
    if (!playerCamp->IsBossOpen()) return say(TextNotOpen);
    if (CampTeams::forBoss().empty()) {
        say(Texts::NoLineup);
        return openTeam();
    }
    if (season().attempts) return CampTeams::setOutToBoss();
    if (!purchasesLeft()) return say(TextNoneLeft);
    PayAlertFrame::Instance()->DoPay(PayCredits, dungeonTables().GetCampBuffBuyNumPrice(season().bought),
                                     PayCampBossAttempts, {}, this);
}

void CampBossFrame::openBuff() {
    m_about.hide();
    const auto open = [this](CampPopFrame::E_CampPopFrameTab tab, int buff) {
        SetPopFrame(CampPopFrame::Instance());
        CampPopFrame::Instance()->Show(tab, buff);
    };
    if (season().buff) return open(CampPopFrame::ReturnBuff, int(season().buff));
    if (playerCamp->season() == Player_Camp::Resting) return say(TextResting);
    if (!playerCamp->IsBossOpen()) return say(Texts::ClosedNow);
    if (!season().attempts) return say(TextBuffTooLate);
    open(CampPopFrame::BuyBuff, 0);
}

// --- Between two seasons

void CampBossFrame::showPodium() {
    const MSG_RESP_FRONT_RANK* best = playerRacing->GetFrontRank(FrontCampBoss);
    for (int place = 0; place < 3; ++place) {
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
        canvas->SetPicture("BossImg", floorSilhouette(season().race));
        canvas->SetText("BossLabel", timesText(entry.number));
    }
    show("PodiumCanvs.RankImg", playerCamp->season() == Player_Camp::PodiumWithRanks);
}
