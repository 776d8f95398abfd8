// Part of `GameFrame`: numbers and effects on its buttons, countdowns, and the celebrations of achievements
// and ranks, which wait until nothing is in the way.
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroManual.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Logic/Town/HouseSkins.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Mail/NoticeEmailFrame.h"
#include "Classes/UI/Nobility/NobilityUpLevelFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int PointingHand = 20103;  // id of the node that shows a pointing hand

// The functions that `City::addCounter` has added, by badge.
std::multimap<int, std::function<int()>>& counters() {
    // Created on the first call, so a feature can add its counter before any window exists.
    // Several counters can share a badge.
    static std::multimap<int, std::function<int()>> all;
    return all;
}

// The button on which a badge is shown.
const char* buttonOf(E_GameFrame_TipType tip) {
    // Three kinds lead to the same button, so they also share its number; see `ReflashTip`. A kind
    // without a button gives null, and `ReflashTip` then does nothing.
    switch (tip) {
        case TipMail: return "CanvasShop.EmailCanvas";
        case TipAchievements: return "HiddenBtnCanvas.AchievementsCanvas";
        case TipRewards: return "CashRewardCanvas";
        case TipRooms:
        case TipNewInvitation:
        case TipChat: return "CanvasShop.RoomCanvas";
    }
    return nullptr;
}

}  // namespace

// Counters for one badge add up, and none is replaced: adding the same function twice counts its
// items twice.
void City::addCounter(E_GameFrame_TipType tip, std::function<int()> count) {
    counters().emplace(tip, std::move(count));
}

void City::recount(E_GameFrame_TipType tip, int count) { GameFrame::Instance()->ReflashTip(tip, count); }
// `Update` ignores its argument, so 0 merely means "bring everything up to date now".
void City::refresh() { GameFrame::Instance()->Update(0); }
void City::refreshBar(bool animated) { GameFrame::Instance()->RefreshTipBtn(animated); }
void City::foldMenus() { GameFrame::Instance()->UnExpandAll(); }

void GameFrame::Update(float) {
    if (!IsShow()) return;
    Player* player = GetMainPlayer();
    if (auto* clock = optional<D_Label>("ServerTimeLabel"))
        clock->SetText(FormateDateTime(player->GetServerTime()));
    const auto protection = int64_t(player->GetProtectEndTime());
    // `std::exchange` stores the new time and returns the old one, so the text and picture are
    // only touched when the time differs from that of the last call. 0 means no protection:
    // another text and a grey picture.
    if (protection != std::exchange(m_protectShown, protection)) {
        if (auto* label = optional<D_Label>("ProtectCanvas.Label"))
            label->SetText(protection ? FormateTime(protection, FormateMinutes)
                                      : GetTextInfo(Texts::NoShield));
        if (auto* image = optional<D_Image>("ProtectCanvas.Image")) image->SetGray(!protection);
    }
    if (StepManager::Instance()->IsRunning()) foldPanel();  // its place is needed for the guide's text
    // Comes before the count below, so that a counter that looks at the invitations doesn't find
    // the outdated ones.
    invitations->ClearTimeOutInvitationNotifys();
    ReflashTip(TipRooms);
    refreshIcons();
    refreshNews();
    // Retries celebrations that had to wait. The test matters: with an empty queue the call would
    // count the achievements again at each update.
    if (!m_completed.empty()) CheckPlayAchievementTask();
}

// Updates the marks and effects on buttons behind which the player can get or do something.
void GameFrame::refreshNews() {
    constexpr int rays = 163, glints = 115, flames = 186;  // effects
    const bool canGetHero = canExchangeAnyHero(), canGetSkin = canBuyAnySkin();
    ShowControl("HiddenBtnCanvas.HeroManualCanvas.ImgTip", canGetHero || canGetSkin || CanBuyBuildSkin());
    ShowControl("ShowHeroMoreBtnCanvas.HeroSkinCanvas.ImgTip", canGetSkin);
    ShowControl("AttackCanvas.BagHouseBtnCanvas.ImgTip", playerItemUse->hasNewToOpen());
    const bool panelHasNews = canGetHero || playerAchievements->GetAchievementsGainNum() > 0;
    // The toggle only glows under the rule `Folds`. Under another rule this is false, which also
    // ends a glow that has begun earlier.
    const bool newsWait = m_panelRule == PanelRule::Folds && panelHasNews;
    // Effects start and stop only when the state changes. Without this comparison they would start
    // anew at each update.
    if (newsWait != std::exchange(m_newsWait, newsWait)) {
        m_news.stop();
        if (newsWait)
            for (int effect : {rays, glints}) m_news.add(effect, m_panelToggle);
    }
    const bool bossWaits = menuEntryState(City::WorldBossEntry).news;
    ShowControl("AttackCanvas.ImgTip", bossWaits);
    // Leaves the function if nothing has changed, so code for other buttons has to go above this
    // line.
    if (bossWaits == std::exchange(m_bossWaits, bossWaits)) return;
    m_boss.stop();
    if (bossWaits) m_boss.add(flames, get("AttackCanvas.AttackImg"));
}

// Sets the number on a button and hides it at 0. A negative `count` asks for counting. For
// `TipChat` with 5, the 5 is dropped and the counters are asked; for `TipRewards` with 5, the 5 is
// shown.
void GameFrame::ReflashTip(int tip, int count) {
    const char* button = buttonOf(E_GameFrame_TipType(tip));
    if (!button || !layout()) return;
    // Callers can pass the number of achievements or rewards. All other numbers are counted here.
    const bool alwaysCounted = tip != TipAchievements && tip != TipRewards;
    if (count < 0 || alwaysCounted) {
        count = 0;
        // Rooms, invitations and chat show one common sum, whichever of them is refreshed. If the
        // counters under `TipRooms` return 2 and 1, the button shows 3 for each of the three
        // kinds. Counters for this button therefore have to be added under `TipRooms`, as those
        // under the other two kinds aren't asked here.
        const int counted = tip == TipNewInvitation || tip == TipChat ? TipRooms : tip;
        for (auto [it, end] = counters().equal_range(counted); it != end; ++it) count += it->second();
    }
    const std::string number = std::string(button) + ".NumCanvas";
    ShowControl(number, count > 0);
    if (auto* label = optional<D_Label>(number + ".NameLabel")) label->SetText(std::to_string(count));
    // The button for rewards shows either its number or this picture, never both.
    if (tip == TipRewards) ShowControl(std::string(button) + ".TipImg", count == 0);
}

void GameFrame::UpdateNobilityIcon() {
    const T_NobilityInfo* rank = GetMainPlayer()->GetNobilibyInfo();
    if (!IsShow() || !rank) return;
    if (auto* image = optional<D_Image>("ForceCanvs.Image")) image->SetImage(rank->Icon);
    if (auto* number = optional<D_Image>("ForceCanvs.ImgNobilityNum"); number && !rank->Icon1.empty())
        number->SetImage(rank->Icon1);
    // An award waits if it hasn't been taken yet and the rank gives at least one of the three
    // amounts. A rank with all three at 0 gets no effect.
    const bool waits =
        !GetMainPlayer()->GetNobilityGainAward() && (rank->Cash > 0 || rank->Honor > 0 || rank->Shard > 0);
    if (waits == std::exchange(m_awardWaits, waits)) return;
    m_award.stop();
    if (!waits) return;
    constexpr int behindRank = 97, onRank = 98;  // effects
    m_award.add(behindRank, get("ForceCanvs.BkImg"));
    m_award.add(onRank, get("ForceCanvs.Image"));
}

// --- Celebrations

bool GameFrame::isPlacingBuilding() {
    const SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    return home->map() && home->GetTestAddNode();
}

// A celebration deselects the building, so that the player would lose a new one that he is placing.
bool GameFrame::mayPlayNotice() const {
    // `m_noticePlays` covers the flight of a picture only. The window that replaces it in one
    // edition doesn't set the flag, so it is asked for by name.
    return IsShow() && !m_noticePlays && !isPlacingBuilding() && !StepManager::Instance()->IsRunning() &&
           !Screens::isShown("NobilityUpLevelFrame") && !FrameManager::Instance()->IsShowPop();
}

void GameFrame::AchievementTaskCompleted(int task) {
    if (mayPlayNotice()) return _playAchievementTaskCompleted(task);
    const Celebration celebration{Celebration::Achievement, task};
    // An achievement waits only once, even if it is reported again before its turn. Ranks are
    // queued without this test.
    if (!std::ranges::count(m_completed, celebration)) m_completed.push_back(celebration);
}

void GameFrame::NobilityUpLevel(int level) {
    if (mayPlayNotice()) return _playNobilityChangeCompleted(level);
    m_completed.push_back({Celebration::Rank, level});
}

// Starts at most one waiting celebration. The others follow when `fly` ends and calls this again,
// or at a later `Update`. When none is left, the number of achievements is brought up to date.
void GameFrame::CheckPlayAchievementTask() {
    if (m_completed.empty()) return ReflashTip(TipAchievements);
    if (!mayPlayNotice()) return;
    const Celebration next = m_completed.front();
    // Removed before it plays: if its table row or control doesn't exist, it is dropped instead of
    // blocking those behind it.
    m_completed.pop_front();
    if (next.kind == Celebration::Rank)
        _playNobilityChangeCompleted(next.id);
    else
        _playAchievementTaskCompleted(next.id);
}

// Shows a control large in the middle of the screen, then moves it to `to`.
void GameFrame::fly(D_Control* control, Point to, Action ended) {
    // The flight takes 2 seconds: 0.5 to appear, 0.5 to stay and 1 to move and fade. The control
    // shrinks from 2 to 2/3 of its size in the first half of the move.
    constexpr float large = 2, small = large / 3;
    constexpr float comes = 0.5f, stays = 0.5f, shrinks = 0.5f, goes = 1;  // seconds
    constexpr int cheer = 13;                                              // an effect
    const Size window = Director::winSize(), size = control->getContentSize();
    m_noticePlays = true;
    deselectBuilding();
    // Ends a flight of this control that may still be running, so that two don't pull at it at
    // once.
    control->stopActions();
    control->setVisible(true);
    control->setScale(large);
    control->setPosition((window.width - size.width) / 2, (window.height - size.height) / 2);
    m_cheer.play(cheer, control);
    control->run(Sequence::create(
        {FadeIn::create(comes), Delay::create(stays),
         Together::create({MoveTo::create(goes, to), ScaleTo::create(shrinks, small), FadeOut::create(goes)}),
         Call::create(bind(control, [this, ended](Node* over) {
             over->setVisible(false);
             m_cheer.stop();
             // Has to be cleared before `CheckPlayAchievementTask`, or `mayPlayNotice` would
             // refuse the next celebration. `ended` comes first, so the buttons are up to date
             // before the next one starts.
             m_noticePlays = false;
             ended();
             CheckPlayAchievementTask();
         }))}));
}

// In the partner's edition a window announces achievements and ranks. Returns whether it does.
static bool announced(NobilityUpLevelFrame::Kind kind, int id) {
    if (IsVelmoraVersion()) Screens::show("NobilityUpLevelFrame", {.tab = kind, .id = id});
    return IsVelmoraVersion();
}

void GameFrame::_playAchievementTaskCompleted(int task) {
    if (announced(NobilityUpLevelFrame::Achievement, task)) return;
    const ExtendTaskInfo* row = taskTables().GetTaskInfo(uint16_t(task));
    auto* image = optional<D_Image>("ImageAchievementPlay");
    // Returns before `fly` has set `m_noticePlays`, so an unknown task doesn't hold up later
    // celebrations.
    if (!row || !image) return;
    image->SetImage(row->ImageIcon);
    fly(image, m_panelToggle->getPosition(), [this] { ReflashTip(TipAchievements); });
}

void GameFrame::_playNobilityChangeCompleted(int level) {
    // With the window there is no flight to wait for, so the icon changes at once. Otherwise it
    // changes when the picture arrives there.
    if (announced(NobilityUpLevelFrame::Rank, level)) return UpdateNobilityIcon();
    const T_NobilityInfo* rank = itemTables().GetNobilityInfo(level);
    auto* canvas = optional<D_Canvas>("CanvasNobilityPlay");
    if (!rank || !canvas) return;
    canvas->Find<D_Image>("ImageNobility")->SetImage(rank->Icon);
    if (!rank->Icon1.empty()) canvas->Find<D_Image>("ImageNobilityNum")->SetImage(rank->Icon1);
    fly(canvas, get("ForceCanvs")->getPosition(), [this] {
        UpdateNobilityIcon();
        StepManager::Instance()->PushGuideDelayCheck(Guide::Nobility);
    });
}

void GameFrame::ShowCompleted() {
    for (const char* control : {"ImageAchievementPlay", "CanvasNobilityPlay"}) ShowControl(control, false);
    // A flight that was cut off never reaches the step that clears this flag. If it stayed set, no
    // celebration could play any more.
    m_noticePlays = false;
    CheckPlayAchievementTask();
    // Achievements aren't in this list, because the call above counts them, at once or when the
    // last celebration has ended.
    for (int tip : {TipMail, TipRewards, TipRooms}) ReflashTip(tip);
    refreshIcons();
    if (!FrameManager::Instance()->IsShowPop()) NoticeEmailFrame::Instance()->Show();
    RequestFriendStatus(StatusOfFriends);
    if (m_panelRule != PanelRule::OpensBriefly) {
        m_panelRule = PanelRule::Folds;
    } else {  // the first time after a login
        // Set before the panel opens. The next call of this function finds `StaysOpen` and changes
        // it to `Folds`.
        m_panelRule = PanelRule::StaysOpen;
        showPanelBriefly();
    }
}

// --- Spells that have just been unlocked

void GameFrame::UnLockMagic(int spell) {
    // Each spell waits once, in the order of unlocking.
    if (std::find(m_spells.begin(), m_spells.end(), spell) == m_spells.end()) m_spells.push_back(spell);
    refreshIcons();
}

void GameFrame::showSpell() {
    if (m_spells.empty()) return;
    Screens::show("GuideFrameMagicUnLock", {.id = m_spells.front()});
    // If the window didn't open, the spell stays first in the queue and keeps its icon, so the
    // player can try again.
    if (!Screens::isShown("GuideFrameMagicUnLock")) return;
    m_spells.pop_front();
    refreshIcons();
}

// Shows the spell that `showSpell` opens next. The icon is hidden if none waits or the table
// doesn't know the first one.
CityIcon GameFrame::spellIcon() const {
    const T_MagicInfo* spell = m_spells.empty() ? nullptr : magicTables().GetMagicInfo(uint16_t(m_spells[0]));
    return {.shown = spell != nullptr, .picture = spell ? spell->ImageIcon : ""};
}

// --- The guide's hand over the battle power

void GameFrame::GuideBtnTip(int hand) {
    auto* holder = optional<D_Canvas>("CanvasTip");
    D_Control* over = optional("ForceCanvs.Image");
    if (hand != HandToPower || !holder || !over) return;
    INode* picture = NodeManager::GetInstance()->GetNode(PointingHand);
    // The hand becomes a child of `holder`, so the middle of the picture has to be converted to
    // the holder's coordinates.
    picture->setPosition(holder->toLocal(middleOf(over)));
    picture->PlayWithoutMap();
    picture->Play(0);
    // Removes an earlier hand, so that there is one at most.
    holder->removeChildren();
    holder->Node::addChild(picture);
    // The tag tells `ClearTip` which hand is shown.
    holder->setTag(hand);
}

// Removes the hand only if it is the given one, or for `AllHands`. A call for another hand leaves
// it in place.
void GameFrame::ClearTip(int hand) {
    if (auto* holder = optional<D_Canvas>("CanvasTip");
        holder && (hand == AllHands || holder->getTag() == hand))
        holder->removeChildren();
}
