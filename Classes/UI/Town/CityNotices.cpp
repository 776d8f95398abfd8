// Part of `GameFrame`: numbers on its buttons, icons of events, countdowns, and the celebrations of
// achievements and ranks, which wait until nothing is in the way.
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
#include "Classes/UI/Town/Town.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int PointingHand = 20103;

// The functions that `City::addCounter` has added, by badge.
std::multimap<int, std::function<int()>>& counters() {
    static std::multimap<int, std::function<int()>> all;
    return all;
}
// The functions that `City::setIconState` has set, by the menu entry's control.
std::map<std::string, std::function<CityIcon()>>& icons() {
    static std::map<std::string, std::function<CityIcon()>> all;
    return all;
}

std::vector<EdgeIcon>& edgeIcons() {
    static std::vector<EdgeIcon> all;
    return all;
}

// The button on which a badge is shown.
const char* buttonOf(E_GameFrame_TipType tip) {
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

void City::addIcon(EdgeIcon edgeIcon) {
    const auto place = std::ranges::upper_bound(edgeIcons(), edgeIcon.stay, {}, &EdgeIcon::stay);
    edgeIcons().insert(place, std::move(edgeIcon));
}
void City::addCounter(E_GameFrame_TipType tip, std::function<int()> count) {
    counters().emplace(tip, std::move(count));
}
void City::setIconState(const std::string& control, std::function<CityIcon()> state) {
    icons()[control] = std::move(state);
}

void City::recount(E_GameFrame_TipType tip, int count) { GameFrame::Instance()->ReflashTip(tip, count); }
void City::refresh() { GameFrame::Instance()->Update(0); }
void City::refreshBar(bool animated) { GameFrame::Instance()->RefreshTipBtn(animated); }
void City::foldMenus() { GameFrame::Instance()->UnExpandAll(); }

void GameFrame::Update(float) {
    if (!IsShow()) return;
    Player* player = GetMainPlayer();
    if (auto* clock = optional<D_Label>("ServerTimeLabel"))
        clock->SetText(FormateDateTime(player->GetServerTime()));
    const auto protection = int64_t(player->GetProtectEndTime());
    if (protection != std::exchange(m_protectShown, protection)) {
        if (auto* label = optional<D_Label>("ProtectCanvas.Label"))
            label->SetText(protection ? FormateTime(protection, FormateMinutes) : GetTextInfo(Texts::None));
        if (auto* image = optional<D_Image>("ProtectCanvas.Image")) image->SetGray(!protection);
    }
    if (StepManager::Instance()->IsRunning()) foldPanel();  // its place is needed for the guide's text
    invitations->ClearTimeOutInvitationNotifys();
    ReflashTip(TipRooms);
    refreshIcons();
    refreshNews();
    if (!m_completed.empty()) CheckPlayAchievementTask();
}

// Marks buttons behind which the player can get something, and the button of the panel while it hides such
// buttons.
void GameFrame::refreshNews() {
    constexpr int rays = 163, glints = 115;
    const bool heroes = canExchangeAnyHero(), skins = canBuyAnySkin();
    ShowControl("HiddenBtnCanvas.HeroManualCanvas.ImgTip", heroes || skins || CanBuyBuildSkin());
    ShowControl("ShowHeroMoreBtnCanvas.HeroSkinCanvas.ImgTip", skins);
    ShowControl("AttackCanvas.BagHouseBtnCanvas.ImgTip", playerItemUse->waitToBeOpened());
    const bool news =
        m_panelRule == PanelRule::Folds && (heroes || playerAchievements->GetAchievementsGainNum() > 0);
    if (news != std::exchange(m_newsWait, news)) {
        m_news.stop();
        if (news)
            for (int effect : {rays, glints}) m_news.add(effect, m_panelToggle);
    }
    constexpr int flames = 186;
    const auto boss = icons().find("ShowAttackMoreBtnCanvas.WorldBossCanvas");
    const bool fight = boss != icons().end() && boss->second().news;
    ShowControl("AttackCanvas.ImgTip", fight);
    if (fight == std::exchange(m_bossWaits, fight)) return;
    m_boss.stop();
    if (fight) m_boss.add(flames, get("AttackCanvas.AttackImg"));
}

// Returns the width of the background behind a time.
static float pillWidth(D_Label* time) { return time->getFontContentSize().width + uiScaled(20); }

// Shows a background behind an icon's time, so that it can be read over buildings.
static void fitPill(D_Canvas* icon) {
    D_Control* pill = icon->GetControl("TimePill");
    if (!pill) return;
    auto* time = icon->Find<D_Label>("TimeLabel");
    pill->setVisible(!time->GetText().empty());
    const float width = pillWidth(time);
    pill->setContentSize({width, pill->getContentSize().height});
    pill->setPositionX((float(icon->Width()) - width) / 2);
}

static void showIcon(D_Canvas* canvas, const CityIcon& icon) {
    canvas->setVisible(icon.shown);
    if (!icon.shown) return;
    if (!icon.picture.empty()) canvas->SetPicture("Img", icon.picture);
    canvas->Find<D_Image>("Img")->SetGray(icon.grey);
    if (auto* time = dynamic_cast<D_Label*>(canvas->GetControl("TimeLabel"))) time->SetText(icon.time);
    fitPill(canvas);
    if (D_Control* badge = canvas->GetControl("ImgBk")) badge->setVisible(icon.news);
}

void GameFrame::refreshIcons() {
    if (!layout() || m_hidden) return;
    refreshEdgeIcons();
    constexpr const char* boss = "ShowAttackMoreBtnCanvas.WorldBossCanvas";
    if (auto known = icons().find(boss); known != icons().end())
        showIcon(get<D_Canvas>(boss), known->second());
}

// Returns the width that an icon needs for its picture and time.
static float widthOf(D_Canvas* icon) {
    auto* time = dynamic_cast<D_Label*>(icon->GetControl("TimeLabel"));
    const bool runsOut = time && !time->GetText().empty();
    return std::max(float(icon->Width()), runsOut ? pillWidth(time) : 0);
}

// Places the icons below each other along the screen's edge. Those that would cover the button of the attack
// menu are in further columns.
void GameFrame::refreshEdgeIcons() {
    auto* first = get<D_Canvas>("CityDoor");
    first->setVisible(false);
    const float inwards = IsArial() ? 1 : -1;
    const float outermost = first->getPositionX() + (IsArial() ? 0 : float(first->Width()));
    const float lowest = uiScaled(140), step = uiScaled(82), gap = uiScaled(8);
    float width = uiScaled(76);
    std::vector<D_Canvas*> shown;
    for (const EdgeIcon& edgeIcon : edgeIcons()) {
        D_Canvas*& icon = m_edgeIcons[edgeIcon.name];
        if (!icon) icon = makeEdgeIcon(edgeIcon);
        showIcon(icon, edgeIcon.state());
        if (!icon->isVisible()) continue;
        shown.push_back(icon);
        width = std::max(width, widthOf(icon));
    }
    Point place{outermost, first->getPositionY()};
    for (D_Canvas* icon : shown) {
        if (place.y < lowest) place = {place.x + inwards * (width + gap), first->getPositionY()};
        icon->setPosition({place.x + (inwards * width - float(icon->Width())) / 2, place.y});
        icon->setVisible(!isUnderMenu(icon));
        place.y -= step;
    }
}

// Returns the layout's control of this name. If there is none, copies the layout's template.
D_Canvas* GameFrame::makeEdgeIcon(const EdgeIcon& edgeIcon) {
    constexpr int behindPanels = -1;
    D_Canvas* root = layout()->GetRoot();
    auto* icon = optional<D_Canvas>(edgeIcon.name);
    if (!icon) {
        auto* pattern = get<D_Canvas>("CityDoor");
        icon = static_cast<D_Canvas*>(pattern->Clone());
        root->Append(icon, edgeIcon.name);
        // The icon gets touches with the town, not before the windows above it.
        icon->SetEvtPriority(pattern->GetEvtPriority());
        icon->SetTouchEnable(false);
        icon->SetTouchEnable(true);
    }
    root->reorder(icon, behindPanels);
    icon->SetPicture("Img", edgeIcon.picture);
    onTap(icon, this, [this, open = edgeIcon.open] { UnExpandAll(), open(); });
    return icon;
}

// Lets one icon glint, another one each time the town is shown. If all did, none would be noticed.
void GameFrame::shineEdgeIcons() {
    std::vector<const EdgeIcon*> shining;
    for (const EdgeIcon& edgeIcon : edgeIcons())
        if (const auto icon = m_edgeIcons.find(edgeIcon.name);
            !edgeIcon.glints.empty() && icon != m_edgeIcons.end() && icon->second->isVisible())
            shining.push_back(&edgeIcon);
    if (shining.empty()) return;
    static size_t turn = 0;
    const EdgeIcon& edgeIcon = *shining[turn++ % shining.size()];
    for (int effect : edgeIcon.glints) m_shine.add(effect, m_edgeIcons[edgeIcon.name]);
}

// Shows or hides the entry of cooperative battles, the first of the attack menu. Without it the menu is
// narrower, and the other entries are moved to fit.
void GameFrame::ReflashMultiPveBtnState() {
    constexpr const char* entry = "MultiPveCanvas";
    const auto known = icons().find(entry);
    const bool shown = known != icons().end() && known->second().shown;
    if (std::exchange(m_togetherShown, shown) == shown) return;
    D_Control* together = m_attackMenu->Find(entry);
    const float width = together->getContentSize().width, change = shown ? width : -width;
    together->setVisible(shown);
    const Size size = m_attackMenu->getContentSize();
    m_attackMenu->setContentSize({size.width + change, size.height});
    if (IsArial()) return;  // there the menu is at the left edge, and its entries can stay
    for (const auto& control : m_attackMenu->controls())
        control->setPositionX(control->getPositionX() + change);
    m_attackMenu->setPositionX(m_attackMenu->getPositionX() - change);
}

void GameFrame::ReflashTip(int tip, int count) {
    const char* button = buttonOf(E_GameFrame_TipType(tip));
    if (!button || !layout()) return;
    // Callers can pass the number of achievements or rewards. All other numbers are counted here.
    const bool alwaysCounted = tip != TipAchievements && tip != TipRewards;
    if (count < 0 || alwaysCounted) {
        count = 0;
        const int counted = tip == TipNewInvitation || tip == TipChat ? TipRooms : tip;
        for (auto [it, end] = counters().equal_range(counted); it != end; ++it) count += it->second();
    }
    const std::string number = std::string(button) + ".NumCanvas";
    ShowControl(number, count > 0);
    if (auto* label = optional<D_Label>(number + ".NameLabel")) label->SetText(std::to_string(count));
    if (tip == TipRewards) ShowControl(std::string(button) + ".TipImg", count == 0);
}

void GameFrame::UpdateNobilityIcon() {
    const T_NobilityInfo* rank = GetMainPlayer()->GetNobilibyInfo();
    if (!IsShow() || !rank) return;
    if (auto* image = optional<D_Image>("ForceCanvs.Image")) image->SetImage(rank->Icon);
    if (auto* number = optional<D_Image>("ForceCanvs.ImgNobilityNum"); number && !rank->Icon1.empty())
        number->SetImage(rank->Icon1);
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

bool isPlacingBuilding() {
    const SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    return home->map() && home->GetTestAddNode();
}

// A celebration deselects the building, so that the player would lose a new one that he is placing.
bool GameFrame::mayPlayNotice() const {
    return IsShow() && !m_noticePlays && !isPlacingBuilding() && !StepManager::Instance()->IsRunning() &&
           !Screens::isShown("NobilityUpLevelFrame") && !FrameManager::Instance()->IsShowPop();
}

void GameFrame::AchievementTaskCompleted(int task) {
    if (mayPlayNotice()) return _playAchievementTaskCompleted(task);
    const Celebration celebration{Celebration::Achievement, task};
    if (!std::ranges::count(m_completed, celebration)) m_completed.push_back(celebration);
}

void GameFrame::NobilityUpLevel(int level) {
    if (mayPlayNotice()) return _playNobilityChangeCompleted(level);
    m_completed.push_back({Celebration::Rank, level});
}

void GameFrame::CheckPlayAchievementTask() {
    if (m_completed.empty()) return ReflashTip(TipAchievements);
    if (!mayPlayNotice()) return;
    const Celebration next = m_completed.front();
    m_completed.pop_front();
    next.kind == Celebration::Rank ? _playNobilityChangeCompleted(next.id)
                                   : _playAchievementTaskCompleted(next.id);
}

// Shows a control large in the middle of the screen, then moves it to `to`.
void GameFrame::fly(D_Control* control, Point to, Action ended) {
    constexpr float large = 2, comes = 0.5f, stays = 0.5f, goes = 1;
    constexpr int cheer = 13;  // an effect
    const Size window = Director::winSize(), size = control->getContentSize();
    m_noticePlays = true;
    deselectBuilding();
    control->stopActions();
    control->setVisible(true);
    control->setScale(large);
    control->setPosition((window.width - size.width) / 2, (window.height - size.height) / 2);
    m_cheer.play(cheer, control);
    control->run(
        Sequence::create({FadeIn::create(comes), Delay::create(stays),
                          Together::create({MoveTo::create(goes, to), ScaleTo::create(comes, large / 3),
                                            FadeOut::create(goes)}),
                          Call::create(bind(control, [this, ended](Node* over) {
                              over->setVisible(false);
                              m_cheer.stop();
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
    if (!row || !image) return;
    image->SetImage(row->ImageIcon);
    fly(image, m_panelToggle->getPosition(), [this] { ReflashTip(TipAchievements); });
}

void GameFrame::_playNobilityChangeCompleted(int level) {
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
    m_noticePlays = false;
    CheckPlayAchievementTask();
    for (int tip : {TipMail, TipRewards, TipRooms}) ReflashTip(tip);
    refreshIcons();
    if (!FrameManager::Instance()->IsShowPop()) NoticeEmailFrame::Instance()->Show();
    RequestFriendStatus(StatusOfFriends);
    const bool first = m_panelRule == PanelRule::OpensBriefly;
    m_panelRule = first ? PanelRule::StaysOpen : PanelRule::Folds;
    if (first) showPanelBriefly();
}

// --- Spells that have just been unlocked

void GameFrame::UnLockMagic(int spell) {
    if (std::find(m_spells.begin(), m_spells.end(), spell) == m_spells.end()) m_spells.push_back(spell);
    refreshIcons();
}

void GameFrame::showSpell() {
    if (m_spells.empty()) return;
    Screens::show("GuideFrameMagicUnLock", {.id = m_spells.front()});
    if (!Screens::isShown("GuideFrameMagicUnLock")) return;
    m_spells.pop_front();
    refreshIcons();
}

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
    picture->setPosition(holder->toLocal(middleOf(over)));
    picture->PlayWithoutMap();
    picture->Play(0);
    holder->removeChildren();
    holder->Node::addChild(picture);
    holder->setTag(hand);
}

void GameFrame::ClearTip(int hand) {
    if (auto* holder = optional<D_Canvas>("CanvasTip");
        holder && (hand == AllHands || holder->getTag() == hand))
        holder->removeChildren();
}
