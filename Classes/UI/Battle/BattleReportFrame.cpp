#include "Classes/UI/Battle/BattleReportFrame.h"

#include <algorithm>
#include <array>

#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleLook.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/UI/Battle/Loot.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/Partner/ShareExit.h"
#include "Classes/UI/Partner/VelmoraShareFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextDungeonWon = 31225,
    TextOneStar = 990608,
    TextTwoStars = 31226,
    TextThreeStars = 990607,
    TextBossWon = 31480,
    TextBossLost = 31482,
    TextAgain = 34552,
    TextBattleWon = 991936,
    TextLeague = 44212,
    TextPractised = 45263,
    TextAmongFriends = 990690,
    TextRuined = 990603,
    TextNothingTaken = 990606,
    TextShare = 990605,
    TextHalfForAStar = 990612
};

const GameStateInfo& state() { return gameState(GameLogic::Instance()->GetState()); }
uint32_t praise(int stars) {
    constexpr uint32_t texts[] = {TextOneStar, TextTwoStars, TextThreeStars};
    return texts[stars - 1];
}
bool isDungeon() { return state().heroes == BattleHeroes::ListedOrDungeon; }
bool isPractice() {
    return state().state == StateDungeon && GameLogic::Instance()->GetBattlePlayer()->GetUserId() == 0;
}
// The height of the box after some battles that bring nothing; 0: the usual height.
constexpr float FriendlyMailHeight = 84;
float heightWithoutGains(bool leaguePays) {
    switch (state().state) {
        case StateGuildBoss: return 150;
        case StateFriendBattle: return 116;
        case StateLeague: return leaguePays ? 0 : 190;
        default: return 0;
    }
}

// The head of the box has a page for each of these kinds of battles, with these numbers in the layout.
enum Title { NoTitle = 0, SweepTitle = 1, DungeonTitle = 2, BossTitle = 3, RaidTitle = 4, LeagueTitle = 5 };
std::string pageOf(Title title) { return formatText("CanvasCenter.CanvasTitle_%d", int(title)); }
Title titleOfBattle() {
    if (isDungeon() || !state().heroesAtHome) return DungeonTitle;
    switch (state().state) {
        case StateGuildBoss:
        case StateFriendBattle: return BossTitle;
        case StateRaid: return RaidTitle;
        case StateLeague: return LeagueTitle;
        default: return NoTitle;
    }
}

}  // namespace

// --- Set-up

void BattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_left, "CanvasLeft.ListBoxBattle");
    find(m_right, "CanvasRight.ListBoxBattle");
    m_gains.attach(this, {.button = "HeroAddExpBtnCanvs",
                          .picture = "HeroAddExpBtnCanvs.ImageHeroAddExp",
                          .panel = "CanvasAddHeroExp",
                          .list = "CanvasAddHeroExp.AddExpHeroListBox",
                          .shade = "ShadeBgCanvs"});
    for (const char* button : {"CleanCanvs.CleanBtn", "CleanCanvs.CleanFreeBtn"})
        onClick(button, [this] { sweepAgain(); });
    for (const char* button :
         {"ExitBtn", "CleanCanvs.ExitBtn", "StrongCanvs.StrongBtn", "StrongCanvs.ExitBtn"})
        onClick(button, &BattleReportFrame::_btnClick);
    attachShareExit(
        this, get<D_Canvas>("VelmoraCanvs"), [this] { leave(); },
        [this] { VelmoraShareFrame::Instance()->Show(GetTextInfo(TextBattleWon), m_stars, this); });
}

void BattleReportFrame::_setText() {
    BaseFrame::_setText();
    for (const char* exit : {"ExitBtn.Label", "CleanCanvs.ExitBtn.Label", "StrongCanvs.ExitBtn.Label"})
        setText(exit, GetTextInfo(Texts::Leave));
    for (const char* again : {"CleanCanvs.CleanBtn.Label", "CleanCanvs.CleanFreeBtn.Label"})
        setText(again, TextAgain);
    setText("StrongCanvs.StrongBtn.Label", GetTextInfo(Texts::GetBetter));
    nameFallenLists(get<D_Canvas>("CanvasLeft"), get<D_Canvas>("CanvasRight"));
}

void BattleReportFrame::_initData() {
    m_isMail = false;
    BattleFinale::slideIn(layout()->GetRoot(), 0);
    m_left->RemoveAll();
    m_right->RemoveAll();
    const bool swept = bool(m_sweepAgain);
    const Title title = swept ? SweepTitle : titleOfBattle();
    for (Title page : {SweepTitle, DungeonTitle, BossTitle, RaidTitle, LeagueTitle})
        show(pageOf(page), page == title);
    for (const char* units : {"CanvasLeft", "CanvasRight"}) show(units, !swept);
    gatherFallenLists({get("CanvasLeft"), get("CanvasRight")}, get("CanvasCenter"));
    for (const char* hidden : {"CanvasAddHeroExp", "ShadeBgCanvs", "CleanCanvs", "HeroAddExpBtnCanvs"})
        show(hidden, false);
    resetCells(swept);
    show("CanvasCenter.Unwon", false);
    fitBox();
    showExits();
    PlayFestivalItemEffect(optional("CanvasCenter"));
    if (state().state == StateDungeon || swept) limitedPacks->holdPopUp();
}

// Shows the cells for what such a battle can bring, without the notes of the last report. The cell of a
// festival item that was found is already filled.
void BattleReportFrame::resetCells(bool swept) {
    const bool league = state().state == StateLeague;
    show("CanvasCenter.CanvasRes", state().state != StateGuildBoss && state().state != StateFriendBattle);
    for (const char* usual : {"CanvasMoney", "CanvasCrystal", "CanvasExp"}) show(Cells + usual, !league);
    show(Cells + "CanvasHonor", true);
    show(Cells + "CanvasHeroClip", isDungeon() || swept);
    show(Cells + "CanvasIntegra", league);
    for (const char* addition : {"LabelMoneyAdd", "LabelCrystalAdd"}) show(Cells + addition, false);
    for (const char* cell : {"CanvasExp", "CanvasHonor", "CanvasHeroClip"}) showNote(cell, "LabelNumAdd", "");
    for (const char* cell : {"CanvasMoney", "CanvasCrystal"}) showNote(cell, "LabelNoRoom", "");
    const T_ItemInfo* found = itemTables().GetItemDBInfo(playerFestivals->battleItem());
    show(Cells + "CanvasFound", found);
    if (!found) return;
    setPicture(Cells + "CanvasFound.ImagePro", found->IconPath);
    showAmount("CanvasFound", nameAndCount(GetTextInfo(uint32_t(found->NameId)), 1));
}

// In the partner's edition, players can share a victory.
void BattleReportFrame::showExits(int stars, bool offersAdvice) {
    m_stars = stars;
    const bool shares = IsVelmoraVersion() && stars > 0;
    show("StrongCanvs", offersAdvice);
    show("VelmoraCanvs", shares);
    show("ExitBtn", !offersAdvice && !shares);
}

void BattleReportFrame::Close(bool animated) {
    VelmoraShareFrame::Instance()->Close();
    StopFestivalRewardEffect();
    m_effects.stop();
    if (layout()) m_gains.close();
    m_sweepAgain = nullptr;
    BaseFrame::Close(animated);
}

// `gains` is by hero id, since another hero of the same kind may have stayed at home.
void BattleReportFrame::setHeroAddExpMap(const std::map<uint16_t, int32_t>& gains) {
    m_gains.set({gains.begin(), gains.end()});
}

// --- The result

void BattleReportFrame::showAmount(const std::string& cell, const std::string& text) {
    setText(Cells + cell + ".LabelNum", text);
}

void BattleReportFrame::showExperience(int experience, int petsPercent) {
    showAmount("CanvasExp", formatText(GetTextInfo(Texts::Experience), amountText(experience)));
    showBonus("CanvasExp", "(+%d%%)", experience > 0 ? petsPercent : 0);
}

// Shows the keepsakes that were won, with a pulsing picture, since they are the main reward of dungeons. What
// pets have found is shown beside them, or alone.
void BattleReportFrame::showHeroClips(int count, int ofPets) {
    constexpr float beat = 0.5f, swells = 1.2f;
    showBonus("CanvasHeroClip", "(+%d)", count > 0 ? ofPets : 0);
    if (count <= 0) count = ofPets;
    showAmount("CanvasHeroClip", std::to_string(count));
    D_Control* picture = get(Cells + "CanvasHeroClip.ImagePro");
    picture->stopActions();
    picture->setScale(1);
    if (count <= 0) return;
    FiniteAction* grow = ScaleBy::create(beat, swells);
    picture->run(RepeatForever::create(Sequence::create({grow, grow->reverse()})));
}

void BattleReportFrame::showNote(const std::string& cell, const char* label, const std::string& note) {
    ::showNote(get<D_Canvas>(Cells + cell), label, note);
}

// Shows what the pets have added.
void BattleReportFrame::showBonus(const std::string& cell, const char* form, int bonus) {
    showNote(cell, "LabelNumAdd", bonus > 0 ? formatText(form, bonus) : "");
}

// Experience and ribbons depend on the damage: shows its percentage beside them, unless it is 100.
void BattleReportFrame::showShare(const MSG_RESP_FINISHBATTLE& result, int percent) {
    const std::string share = percent < 100 ? formatText(GetTextInfo(TextShare), percent) : "";
    if (result.experience > 0) showNote("CanvasExp", "LabelNumAdd", share);
    if (result.honor > 0) showNote("CanvasHonor", "LabelNumAdd", share);
}

void BattleReportFrame::showResult(bool won, int stars, float after) {
    const bool hurt =
        !won && state().state == StateGuildBoss && DungePlayer::Instance()->GetBossAttackHP() > 0;
    const bool wasAttacked = state().state == StateRaidReplay;
    BattleFinale::Ending ending{
        .won = won, .stars = stars, .hurt = hurt, .after = after, .wasAttacked = wasAttacked};
    if (hasOwnTitle()) ending.word = "";
    BattleFinale::show(m_effects, get<D_Canvas>("CanvasWinFlag"), ending);
}

void BattleReportFrame::Show(const MSG_RESP_FINISHBATTLE& result) {
    Show();
    BattleFrame::Instance()->Close();
    const int stars = starsOf(result.result), percent = percentOf(result.result);
    const bool practises = isPractice(), leaguePays = result.honor || result.leaguePoints;
    // Newcomers get no advice until they have finished the guide to the first seven days.
    const bool getsAdvice = battleLook(state().state).advises && !practises &&
                            StepManager::Instance()->IsGuideFinish(Guide::SevenDay);
    showExits(stars, !stars && getsAdvice);
    const float after = BattleFinale::joySeconds();
    BattleFinale::slideIn(layout()->GetRoot(), after);
    showTitle(stars, percent, leaguePays);
    showResult(stars > 0, stars, after);

    const int petsPercent = isDungeon() ? Player_Pet::Instance()->percent(PetsDungeonExp) : 0;
    showGains(result);
    showExperience(result.experience, petsPercent);
    showHeroClips(result.heroClips, isDungeon() && stars ? Player_Pet::Instance()->extra(PetsFragments) : 0);
    if (state().state == StateRaid) showShare(result, percent);
    showPractice(practises, stars);
    arrangeResources();
    if (const float height = heightWithoutGains(leaguePays)) fitLines(height);
    show("HeroAddExpBtnCanvs", isDungeon() || state().state == StateRaid);
    m_gains.show(result.experience, petsPercent);
    m_gains.arrangeExits(exits);
    _setBattleInfo(text(result.units), result.money, result.crystal);
}

void BattleReportFrame::showGains(const MSG_RESP_FINISHBATTLE& result) {
    showAmount("CanvasMoney", amountText(result.money));
    showAmount("CanvasCrystal", amountText(result.crystal));
    showAmount("CanvasHonor", amountText(result.honor));
    showAmount("CanvasIntegra", amountText(result.leaguePoints));
    const BattleFrame::Loot leftBehind = BattleFrame::Instance()->leftBehind();
    showNoRoom(get<D_Canvas>(Cells + "CanvasMoney"), leftBehind.money);
    showNoRoom(get<D_Canvas>(Cells + "CanvasCrystal"), leftBehind.crystal);
}

// After a practice battle, hides the enemy's name, as there is none, and the experience: the heroes were only
// lent.
void BattleReportFrame::showPractice(bool practises, int stars) {
    const std::string page = pageOf(DungeonTitle);
    setText(page + ".LabelPractised", practises && stars ? GetTextInfo(TextPractised) : "");
    if (!practises) return;
    show("CanvasCenter.CanvasRes", stars > 0);
    show(Cells + "CanvasExp", false);
    for (const char* usual : {".LabelContent", ".LabelResult"}) setText(page + usual, "");
}

// Whether the title page has its own text on the ribbon. The titles for bosses and the league are below it.
bool BattleReportFrame::hasOwnTitle() const {
    return std::ranges::any_of(std::array{SweepTitle, DungeonTitle, RaidTitle}, [this](Title page) {
        const auto* title = optional<D_Label>(pageOf(page) + ".LabelTitle");
        return title && get(pageOf(page))->isVisible() && !title->GetText().empty();
    });
}

// Shows what was won, or how much was destroyed. Fills the pages of all kinds of battles; `_initData` has
// chosen the one that is visible.
void BattleReportFrame::showTitle(int stars, int percent, bool leaguePays) {
    const bool won = stars > 0;
    const std::string enemy = GameLogic::Instance()->GetBattlePlayer()->GetName();
    struct TitleTexts {
        std::string title, content;
        bool showsDamage = false;
    };
    const auto fill = [&](Title kind, const TitleTexts& texts) {
        const std::string page = pageOf(kind) + ".";
        const bool damage = texts.showsDamage;
        setText(page + "LabelTitle", texts.title);
        setText(page + "LabelContent", texts.content);
        setText(page + "LabelDamageText", damage ? GetTextInfo(TextRuined) : "");
        setText(page + "LabelDamage", damage ? formatText("%d%%", percent) : "");
        setText(page + "LabelResult",
                damage && percent < PercentForStar[0] ? GetTextInfo(TextHalfForAStar) : "");
    };
    fill(DungeonTitle,
         {.title = won ? GetTextInfo(TextDungeonWon) : "", .content = enemy, .showsDamage = !won});
    fill(RaidTitle, {.title = won ? GetTextInfo(praise(stars)) : "", .content = enemy, .showsDamage = !won});
    // In the league, players may win ribbons even if they lose, and want to see the damage.
    if (won && leaguePays)
        fill(LeagueTitle, {.title = GetTextInfo(TextLeague)});
    else
        fill(LeagueTitle, {.content = enemy, .showsDamage = true});

    const bool isFriendly = state().state == StateFriendBattle, isGuildBoss = state().state == StateGuildBoss;
    uint32_t words = won ? TextBossWon : TextBossLost;
    if (isFriendly) words = TextAmongFriends;
    fill(BossTitle, {.title = enemy, .content = GetTextInfo(words)});
    if (isGuildBoss)
        setText(pageOf(BossTitle) + ".LabelResult",
                formatText(GetTextInfo(Texts::DamageDone),
                           amountText(DungePlayer::Instance()->GetBossAttackHP())));
    show("CanvasCenter.Unwon", !won && !isFriendly && !isGuildBoss);
}

void BattleReportFrame::Show(const MSG_RESP_READEMAIL& report) {
    Show();
    m_isMail = true;
    GameFrame::Instance()->Close();
    Screens::close("EmailFrame", false);
    for (const char* attackersOnly : {"CanvasHonor", "CanvasHeroClip"}) showAmount(attackersOnly, "0");
    show(Cells + "CanvasExp", false);
    // After a replay, the winners cheer first, as after a battle.
    const float after = state().state == StateRaidReplay ? BattleFinale::joySeconds() : 0;
    BattleFinale::slideIn(layout()->GetRoot(), after);
    int stars = 0;  // the attacker's stars
    if (const MSG_RESP_EMAILINFO_TEMP* mail = playerMail->report(report.id)) {
        const bool isFriendly = mail->kind == MSG_RESP_EMAILINFO_TEMP::Friendly;
        show("CanvasCenter.CanvasRes", !isFriendly);
        showAmount("CanvasMoney", amountText(-int64_t(mail->money)));
        showAmount("CanvasCrystal", amountText(-int64_t(mail->crystal)));
        arrangeResources();
        stars = starsOf(mail->result);
        const std::string title = pageOf(RaidTitle);
        show(title, true);
        setText(title + ".LabelTitle", GetTextInfo(stars ? Texts::TownLost : Texts::TownHeld));
        setText(title + ".LabelContent", text(mail->name));
        for (const char* damage : {".LabelDamageText", ".LabelDamage"}) setText(title + damage, "");
        const bool wasSpared = !mail->money && !mail->crystal && !isFriendly;
        setText(title + ".LabelResult", wasSpared ? GetTextInfo(TextNothingTaken) : "");
        if (isFriendly) fitLines(FriendlyMailHeight);
    }
    m_gains.arrangeExits(exits);
    showResult(!stars, 0, after);
    _setBattleInfo(text(report.units), 0, 0);
}

// --- Sweeps: a battle that is won without being fought

void BattleReportFrame::ShowDungeonCleanInfo(const T_DungenInfo& dungeon, bool learned, int heroClips,
                                             std::function<void()> again) {
    if (IsShow()) Close();
    m_sweepAgain = std::move(again);
    GameFrame::Instance()->Close();
    for (const char* screen : {"DungenMainFrame", "CleanHeroSetting"}) Screens::close(screen, false);
    Show();
    const int experience = learned ? int(dungeon.CleanExp) : 0;
    const int petsPercent = Player_Pet::Instance()->percent(PetsDungeonExp);
    showAmount("CanvasMoney", amountText(dungeon.Gold));
    showAmount("CanvasCrystal", amountText(dungeon.Crystal));
    showExperience(experience, petsPercent);
    showAmount("CanvasHonor", amountText(dungeon.Honor));
    showHeroClips(heroClips, Player_Pet::Instance()->extra(PetsFragments));
    arrangeResources();
    setText(pageOf(SweepTitle) + ".LabelTitle", GetTextInfo(TextDungeonWon));
    setText(pageOf(SweepTitle) + ".LabelContent", dungeon.GetName());
    for (const char* other : {"ExitBtn", "StrongCanvs", "CleanCanvs.CleanFreeBtn"}) show(other, false);
    for (const char* part : {"CleanCanvs", "CleanCanvs.CleanBtn", "HeroAddExpBtnCanvs"}) show(part, true);
    m_gains.show(experience, petsPercent);
    m_gains.arrangeExits(exits);
    constexpr bool won = true;
    constexpr int allStars = 3;
    showResult(won, allStars);
    const int32_t price = Dungeons::sweepPrice(dungeon);
    if (auto* label = optional<D_Label>("CleanCanvs.CleanBtn.NumLabel")) {
        label->SetText(std::to_string(price));
        label->SetColor(enoughColor(GetMainPlayer()->GetMoney() >= price));
    }
}

// --- The units that both sides have lost

void BattleReportFrame::_setBattleInfo(const std::string& units, int money, int crystal) {
    const bool asDefender = m_isMail;
    int bonusPercent = listFallen(units, m_left, m_right, asDefender);
    if (state().state == StateRaid) bonusPercent += Player_Pet::Instance()->percent(PetsPlunder);
    const auto lists = {get<D_Canvas>("CanvasLeft"), get<D_Canvas>("CanvasRight")};
    fitFallenLists(lists, get<D_Canvas>("CanvasCenter"));
    for (auto [label, amount] : {std::pair("LabelMoneyAdd", money), std::pair("LabelCrystalAdd", crystal)}) {
        const auto added = int(int64_t(amount) * bonusPercent / 100);
        setText(Cells + label, formatText("+%d", added));
        show(Cells + label, added > 0);
    }
}

// --- Leaving the report

void BattleReportFrame::_btnClick(D_Control* control) {
    const bool wantsAdvice = control == optional("StrongCanvs.StrongBtn");
    leave();
    if (wantsAdvice) BattleFinale::openAdvice();
}

void BattleReportFrame::sweepAgain() {
    const auto sweep = m_sweepAgain;  // a copy, since the next report replaces the member
    if (sweep) sweep();
}

void BattleReportFrame::leave() {
    if (m_isMail) return backToMail();
    if (m_sweepAgain) {
        backToTown();
        return Screens::show("DungenMainFrame");
    }
    const BattleLook& look = battleLook(state().state);  // read before the state changes
    Close();
    BattleFrame::Instance()->SetStatus(BattleEnded);
    Battles::home(look.home);
}

void BattleReportFrame::backToTown() {
    Close();
    GameFrame::Instance()->ShowFrame();
    _playBackground();
}

void BattleReportFrame::backToMail() {
    if (state().state == StateRaidReplay) {
        Close();
        GameBattlePlayer::Instance()->Reset();
        Battles::home();
    } else {
        backToTown();
    }
    Screens::showAgain("EmailFrame");
}

void BattleReportFrame::_playBackground() {
    const T_SceneSkinData* look = ShopConfig::Instance()->GetSceneSkinData(GetMainPlayer()->GetSceneSkinId());
    AudioManager::Instance()->PlayBackground(look ? look->SkinMusicPos : uint16_t(Music::Home), true);
}
