#include "Classes/UI/Championship/HeroChampionshipFrame.h"

#include <map>
#include <set>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Championship/HeroChampionshipRankFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextEndsIn = 34481,
    TextBeginsIn = 34874,
    TextUseTicket = 42028,
    TextAMatch = 117025,
    TextYours = 117026,
    TextTries = 117027,
    TextNotNow = 117034,
    TextNoMoreTries = 117046,
    TextNoSegment = 117047,
    TextClosed = 117049,
    TextLineupsFixed = 117053,
    TextBuyTry = 117054
};
constexpr int FirstPage = 0, MapPoints = 6;
const std::string Main = "CanvasMain.";
const std::string Attack = Main + "BtnBattle";
// `LastDamage` shows what the player's segment earns each day, `MaxDamage` what a match earns.
const std::string Rewards = Main + "RewardCanvas.";

std::string mapPoint(int number) { return Main + formatText("MapCanvas.ImgMapPoint%d", number); }

const Player_HeroChampionship& model() { return *playerChampionship; }
// Whether the season has ended and the next one hasn't begun.
bool isBetweenSeasons() { return model().status() == Player_HeroChampionship::Over; }
bool hasTicket() { return playerItemUse->CanUseItem(ChampionshipTicket) > 0; }

// Whether this version of the game doesn't know the phase. The servers then decide whether a match can begin.
bool isUnknown(uint8_t phase) { return phase > MSG_RESP_HERO_CHAMPIONSHIP_INFO::Off; }

// Whether a match can begin: in the phase `Fights` until the season's time is up, in the phase `Fixed` only
// after that.
bool isMatchTime(uint8_t phase, bool isTimeUp) {
    using Info = MSG_RESP_HERO_CHAMPIONSHIP_INFO;
    return (phase == Info::Fights && !isTimeUp) || (phase == Info::Fixed && isTimeUp);
}

}  // namespace

void showChampionshipSegment(D_Canvas* canvas, int32_t segment) {
    const ChampionshipSegment* row = arenaTables().GetChampionshipSegmentItem(segment);
    canvas->Show("StarImg", row);
    if (row) canvas->SetPicture("StarImg", "ui/res/HeroChampionship/star.png");
    canvas->SetText("PowerLabel", row ? std::to_string(row->StarNum) : "");
    canvas->SetText("SegmentLabel", row ? uint32_t(row->SegmentText) : TextNoSegment);
}

void HeroChampionshipFrame::_initUI() {
    FormBase::_initUI();
    onClick(Main + "LeftCanvas.PlayerInfoCanvs.RankImg", [this] {
        m_wantsRanking = true;
        RequestHeroChampionshipUserRankInfo(RanksPlayers, FirstPage);
    });
    onClick(Main + "BtnHelp", [this] { EventHelpFrame::Instance()->Show(this, EventHelpChampionship); });
    onClick(Main + "BtnFormation", [this] { editLineup(); });
    onClick(Attack, [this] { attack(); });
    onClick(Main + "BtnReward", [] { RequestHeroChampionshipReward(); });
    for (int point = 1; point <= MapPoints; ++point) show(mapPoint(point), false);
    get(Rewards + "HonorImg")->setTag(Resource::Receipts);
    get(Rewards + "GoldImg")->setTag(Resource::Keepsakes);
    for (const char* icon : {"HonorImg", "GoldImg"})
        onClick(Rewards + icon, &HeroChampionshipFrame::_IconClick);
}

void HeroChampionshipFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Champions));
    setText(Main + "BtnFormation.Label", Texts::Lineup);
    setText(Main + "BtnReward.Label", Texts::Take);
    setText(Rewards + "LastDamageTitle", TextYours);
    setText(Rewards + "MaxDamageTitle", TextAMatch);
    setText(Main + "OverTimeTitle", TextEndsIn);
    placeAmount("LastDamageTitle", "HonorImg", "LastDamage", 0);
    placeAmount("MaxDamageTitle", "GoldImg", "MaxDamage", -5);
}

// Places an amount after its title, whose length depends on the language.
void HeroChampionshipFrame::placeAmount(const std::string& title, const std::string& icon,
                                        const std::string& amount, float gap) {
    placeBehind(get(Rewards + title), get(Rewards + icon), gap);
    placeBehind(get(Rewards + icon), get(Rewards + amount), 5);
}

void HeroChampionshipFrame::_initData() {
    FormBase::_initData();
    const std::string self = Main + "LeftCanvas.PlayerInfoCanvs.";
    for (const char* label : {"SegmentLabel", "PowerLabel", "RankLabel"}) setText(self + label, "");
    show(self + "StarImg", false);
    setText(Main + "MapLabel", "");
    setText(Main + "OverTime", "");
    setText(Rewards + "LastDamage", "0");
    setText(Rewards + "MaxDamage", "0");
    show(Main + "BtnReward", false);
    show(Attack);
    get<D_ListBox>(Main + "LeftCanvas.BoxListBox")->RemoveAll();
    m_wantsRanking = false;
    RequestHeroChampionshipInfo();
    RequestHeroChampionshipUserRankInfo(RanksPlayers, FirstPage);
}

// --- The season

void HeroChampionshipFrame::RespHeroChampionshipInfo() {
    if (!IsShow()) return;
    showMap();
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = model().info();
    auto* self = get<D_Canvas>(Main + "LeftCanvas.PlayerInfoCanvs");
    showChampionshipSegment(self, info.segment);
    self->SetText("RankLabel", info.rank ? std::to_string(info.rank) : "--");
    self->SetText("Name", ownName());

    showReward(info.reward);
    const ChampionshipRules& rules = arenaTables().championshipRules();
    setText(Rewards + "MaxDamage", formatText("%d–%d", rules.HeroChip, rules.HeroChipMax));
    setText(Main + "OverTimeTitle", isBetweenSeasons() ? TextBeginsIn : TextEndsIn);
    for (const char* label : {"OverTimeTitle", "OverTime"})
        show(Main + label, model().status() != Player_HeroChampionship::Off);
    showTime();
    showAttack();
}

void HeroChampionshipFrame::showMap() {
    // The marked points, by the id of the season's map. For other maps, the points stay as they are.
    const std::map<int, std::set<int>> marked = {{19, {}}, {20, {2, 5}}, {21, {1, 3, 4, 6}}};
    if (const auto season = marked.find(model().info().map); season != marked.end())
        for (int point = 1; point <= MapPoints; ++point)
            show(mapPoint(point), season->second.contains(point));
    if (const ChampionshipMap* ground = model().ground()) setText(Main + "MapLabel", uint32_t(ground->Text));
}

// Shows a waiting reward. It has to be taken before the next match, so its button replaces the one for a
// match.
void HeroChampionshipFrame::showReward(int32_t waiting) {
    const ChampionshipSegment* segment = arenaTables().GetChampionshipSegmentItem(model().info().segment);
    show(Attack, !waiting);
    show(Main + "BtnReward", waiting);
    const int32_t daily = segment ? segment->Value : 0;
    setText(Rewards + "LastDamage", std::to_string(waiting ? waiting : daily));
}

void HeroChampionshipFrame::RespHeroChampionshipReward() {
    if (!IsShow()) return;
    show(Attack);
    show(Main + "BtnReward", false);
    // Sets the 0 here, since `showReward(0)` would show what the segment earns each day.
    setText(Rewards + "LastDamage", "0");
}

void HeroChampionshipFrame::Update(float) {
    if (!IsShow()) return;
    showTime();
    showAttack();
}

void HeroChampionshipFrame::showTime() {
    constexpr bool roundUp = true;
    const float left = isBetweenSeasons() ? model().seasonLeft() : model().phaseLeft();
    setText(Main + "OverTime", left < 1 ? "" : timeLeftText(int64_t(left), roundUp));
}

void HeroChampionshipFrame::RespHeroChampionshipBuyNum() {
    if (IsShow()) showAttack();
}

// --- The button for a match

void HeroChampionshipFrame::showAttack() {
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = model().info();
    if (!model().IsHeroChampionshipInit() || isUnknown(info.phase)) return;
    const bool isFixed = info.phase == info.Fixed, mayUseTicket = !isFixed && hasTicket();
    const bool works = isMatchTime(info.phase, model().seasonLeft() < 1) &&
                       (info.attempts || info.purchases || mayUseTicket);
    const bool needsAttempt = works && !info.attempts;  // a tap offers to use a ticket or to buy an attempt
    // While line-ups are fixed, the button doesn't name this offer, but shows a red 0.
    if (needsAttempt && !isFixed)
        setText(Attack + ".Label", GetTextInfo(mayUseTicket ? TextUseTicket : TextBuyTry));
    else
        setText(Attack + ".Label", formatText(GetTextInfo(TextTries), info.attempts));
    get<D_Label>(Attack + ".Label")->SetColor(needsAttempt && isFixed ? Red : White);
    get<D_Image>(Attack + ".ImgBkg")->SetGray(!works);
}

void HeroChampionshipFrame::attack() {
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = model().info();
    if (info.phase == info.Over || info.phase == info.Off) return say(TextClosed);
    // The button's picture changes up to a second earlier, since `showAttack` counts whole seconds.
    if (!isUnknown(info.phase) && !isMatchTime(info.phase, model().seasonLeft() <= 0)) return say(TextNotNow);
    if (CHeroTeamMgr::Instance()->GetHeroChampionshipEdit().count <= 0) {
        say(Texts::NoLineup);
        return editLineup();
    }
    if (isUnknown(info.phase) || info.attempts) return playerChampionship->AttackChampionshipBattle();
    if (info.phase == info.Fights && hasTicket())
        return FunctionHelp::WantToDo(HelpUseItem, ChampionshipTicket, this);
    if (!info.purchases) return say(TextNoMoreTries);
    PayAlertFrame::Instance()->DoPay(PayCredits, arenaTables().championshipRules().CashNum,
                                     PayChampionshipAttempts, {}, this);
}

void HeroChampionshipFrame::editLineup() {
    if (!model().IsHeroChampionshipOpen()) return say(TextClosed);
    if (model().status() == Player_HeroChampionship::Fixed) return say(TextLineupsFixed);
    Close();
    CHeroTeamMgr::Instance()->GotoHeroChampionshipEdit();
}

// --- The best players

void HeroChampionshipFrame::RespChampionshipUserRank(const MSG_RESP_CHAMPIONSHIP_RANKINFO& page) {
    if (HeroChampionshipRankFrame::Instance()->IsShow())
        return HeroChampionshipRankFrame::Instance()->RespChampionshipUserRank(page);
    if (!IsShow()) return;
    if (!m_wantsRanking) return showBest(page);
    if (page.count <= 0) return say(Texts::NobodyFought);
    m_wantsRanking = false;
    HeroChampionshipRankFrame::Instance()->Show(this, page);
}

void HeroChampionshipFrame::showBest(const MSG_RESP_CHAMPIONSHIP_RANKINFO& page) {
    auto* list = get<D_ListBox>(Main + "LeftCanvas.BoxListBox");
    const auto entries = Message::entries(page.entries, page.count);
    list->RemoveAll();
    for (size_t i = 0; i < entries.size(); ++i) {
        auto* row = list->Append()->Find<D_Canvas>("ItemCanvs");
        row->setVisible(true);
        row->SetText("RankLabel", std::to_string(i + 1));
        row->SetText("Name", text(entries[i].name));
        showChampionshipSegment(row, entries[i].segment);
    }
    // An empty row leaves space below the last player.
    if (!entries.empty()) list->Append()->Show("ItemCanvs", false);
}
