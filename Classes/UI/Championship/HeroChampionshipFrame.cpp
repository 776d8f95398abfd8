#include "Classes/UI/Championship/HeroChampionshipFrame.h"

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
constexpr int Points = 6;
const std::string Main = "CanvasMain.";
const std::string Attack = Main + "BtnBattle";

const Player_HeroChampionship& model() { return *playerChampionship; }
bool hasTicket() { return playerItemUse->CanUseItem(ChampionshipTicket) > 0; }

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
        RequestHeroChampionshipUserRankInfo(RanksPlayers, 0);
    });
    onClick(Main + "BtnHelp", [this] { EventHelpFrame::Instance()->Show(this, EventHelpChampionship); });
    onClick(Main + "BtnFormation", [this] { editLineup(); });
    onClick(Attack, [this] { attack(); });
    onClick(Main + "BtnReward", [] { RequestHeroChampionshipReward(); });
    for (int point = 1; point <= Points; ++point)
        show(Main + formatText("MapCanvas.ImgMapPoint%d", point), false);
    const std::pair<const char*, int> tips[] = {{"HonorImg", Resource::Receipts},
                                                {"GoldImg", Resource::Keepsakes}};
    for (auto [icon, resource] : tips) {
        get(Main + "RewardCanvas." + icon)->setTag(resource);
        onClick(Main + "RewardCanvas." + icon, &HeroChampionshipFrame::_IconClick);
    }
}

void HeroChampionshipFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Champions));
    setText(Main + "BtnFormation.Label", Texts::Lineup);
    setText(Main + "BtnReward.Label", Texts::Take);
    setText(Main + "RewardCanvas.LastDamageTitle", TextYours);
    setText(Main + "RewardCanvas.MaxDamageTitle", TextAMatch);
    setText(Main + "OverTimeTitle", TextEndsIn);
    placeAmount("LastDamageTitle", "HonorImg", "LastDamage", 0);
    placeAmount("MaxDamageTitle", "GoldImg", "MaxDamage", -5);
}

// Places an amount after its title, whose length depends on the language.
void HeroChampionshipFrame::placeAmount(const std::string& title, const std::string& icon,
                                        const std::string& amount, float gap) {
    const std::string canvas = Main + "RewardCanvas.";
    placeBehind(get(canvas + title), get(canvas + icon), gap);
    placeBehind(get(canvas + icon), get(canvas + amount), 5);
}

void HeroChampionshipFrame::_initData() {
    FormBase::_initData();
    const std::string self = Main + "LeftCanvas.PlayerInfoCanvs.";
    for (const char* label : {"SegmentLabel", "PowerLabel", "RankLabel"}) setText(self + label, "");
    show(self + "StarImg", false);
    setText(Main + "MapLabel", "");
    setText(Main + "OverTime", "");
    setText(Main + "RewardCanvas.LastDamage", "0");
    setText(Main + "RewardCanvas.MaxDamage", "0");
    show(Main + "BtnReward", false);
    show(Attack);
    get<D_ListBox>(Main + "LeftCanvas.BoxListBox")->RemoveAll();
    m_wantsRanking = false;
    RequestHeroChampionshipInfo();
    RequestHeroChampionshipUserRankInfo(RanksPlayers, 0);
}

// --- The season

void HeroChampionshipFrame::RespHeroChampionshipInfo() {
    if (!IsShow()) return;
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = model().info();
    // The points that the picture of the map shows, by the id of the season's map.
    const std::map<int, std::vector<int>> points = {{19, {}}, {20, {2, 5}}, {21, {1, 3, 4, 6}}};
    if (const auto season = points.find(info.map); season != points.end())
        for (int point = 1; point <= Points; ++point)
            show(Main + formatText("MapCanvas.ImgMapPoint%d", point),
                 std::find(season->second.begin(), season->second.end(), point) != season->second.end());
    if (const ChampionshipMap* ground = model().ground()) setText(Main + "MapLabel", uint32_t(ground->Text));

    auto* self = get<D_Canvas>(Main + "LeftCanvas.PlayerInfoCanvs");
    showChampionshipSegment(self, info.segment);
    self->SetText("RankLabel", info.rank ? std::to_string(info.rank) : "--");
    self->SetText("Name", ownName());

    showReward(info.reward);
    const ChampionshipRules& rules = arenaTables().championshipRules();
    setText(Main + "RewardCanvas.MaxDamage", formatText("%d–%d", rules.HeroChip, rules.HeroChipMax));
    const bool rests = model().status() == Player_HeroChampionship::Over;
    setText(Main + "OverTimeTitle", rests ? TextBeginsIn : TextEndsIn);
    for (const char* label : {"OverTimeTitle", "OverTime"})
        show(Main + label, model().status() != Player_HeroChampionship::Off);
    showTime();
    showAttack();
}

// Shows a waiting reward. It has to be taken before the next match, so its button replaces the one for a
// match.
void HeroChampionshipFrame::showReward(int32_t waiting) {
    const ChampionshipSegment* segment = arenaTables().GetChampionshipSegmentItem(model().info().segment);
    show(Attack, !waiting);
    show(Main + "BtnReward", waiting);
    setText(Main + "RewardCanvas.LastDamage", std::to_string(waiting   ? waiting
                                                             : segment ? segment->Value
                                                                       : 0));
}

void HeroChampionshipFrame::RespHeroChampionshipReward() {
    if (!IsShow()) return;
    show(Attack);
    show(Main + "BtnReward", false);
    setText(Main + "RewardCanvas.LastDamage", "0");
}

void HeroChampionshipFrame::Update(float) {
    if (!IsShow()) return;
    showTime();
    showAttack();
}

void HeroChampionshipFrame::showTime() {
    const bool rests = model().status() == Player_HeroChampionship::Over;
    const float left = rests                              ? model().seasonLeft()
                       : model().IsHeroChampionshipOpen() ? model().phaseLeft()
                                                          : 0;
    setText(Main + "OverTime", left < 1 ? "" : timeLeftText(int64_t(left), true));
}

void HeroChampionshipFrame::RespHeroChampionshipBuyNum() {
    if (IsShow()) showAttack();
}

// --- The button for a match

void HeroChampionshipFrame::showAttack() {
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = model().info();
    if (!model().IsHeroChampionshipInit() || info.phase > info.Off) return;
    const bool isDue = model().seasonLeft() >= 1;
    std::string words = formatText(GetTextInfo(TextTries), info.attempts);
    bool works = false, isRed = false;
    if (info.phase == info.Fights && isDue) {
        works = info.attempts || info.purchases || hasTicket();
        if (!info.attempts && works) words = GetTextInfo(hasTicket() ? TextUseTicket : TextBuyTry);
    }
    if (info.phase == info.Fixed && !isDue) {
        works = info.attempts || info.purchases;
        isRed = works && !info.attempts;
    }
    setText(Attack + ".Label", words);
    get<D_Label>(Attack + ".Label")->SetColor(isRed ? Red : White);
    get<D_Image>(Attack + ".ImgBkg")->SetGray(!works);
}

void HeroChampionshipFrame::attack() {
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = model().info();
    const bool isDue = model().seasonLeft() > 0;
    if (info.phase == info.Over || info.phase == info.Off) return say(TextClosed);
    if (info.phase == (isDue ? info.Fixed : info.Fights)) return say(TextNotNow);
    if (CHeroTeamMgr::Instance()->GetHeroChampionshipEdit().count <= 0) {
        say(Texts::NoLineup);
        return editLineup();
    }
    if (info.phase > info.Off || info.attempts) return playerChampionship->AttackChampionshipBattle();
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
