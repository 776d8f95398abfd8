#include "Classes/UI/GuildDomain/CD_MainFrame.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/ConsortiaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextGuides = 115096 };

constexpr int SpeedGlow = 1;
constexpr int BannerGlow[] = {22, 23};

ConsortiaPlayer& hill() { return *GetConsortiaPlayer(); }
ConsortiaScene* scene() { return SceneManager::GetInstance()->FindScene<ConsortiaScene>(SceneKind::Guild); }

Building* chosen() {
    GameObject* picked = hill().GetPickedObject();
    return picked && picked->GetType() == ObjectBuilding ? static_cast<Building*>(picked) : nullptr;
}

// An upgrade of the selected row of walls: its price, and the walls that have another level. For
// `PossibleWalls`, walls whose requirements aren't met are left out, and `missing` is the first of these
// requirements.
struct RowUpgrade {
    int amount = 0;
    std::vector<int64_t> walls;
    const BuildingDepend* missing = nullptr;
};
enum Walls { AllWalls, PossibleWalls };
RowUpgrade rowUpgrade(Walls which) {
    RowUpgrade row;
    const Player* player = GetMainPlayer();
    for (const Building* wall : scene() ? scene()->GetWallArray() : std::vector<Building*>()) {
        const int level = wall->GetLvl() + 1;
        const T_BuildLvlInfo* next = buildingTables().GetBuildLvlInfo(wall->GetBaseID(), uint8_t(level));
        if (!player->CheckUpgradeBuilding(*wall) || !next) continue;
        const BuildingDepend* missing = which == PossibleWalls ? hill().CheckBuildingDepend(*next) : nullptr;
        if (missing) {
            if (!row.missing) row.missing = missing;
            continue;
        }
        row.amount += player->GetPayInfoBuilding(wall->GetBaseID(), level).amount;
        row.walls.push_back(wall->GetID());
    }
    return row;
}

}  // namespace

struct CD_MainFrame::Button {
    E_CD_BtnFuncType kind;
    const char* control;
    uint32_t caption;
};
constexpr CD_MainFrame::Button CD_MainFrame::buttons[] = {
    {BtnInfo, "InfoBtn", Texts::About},          {BtnUpgrade, "UpgradeBtn", Texts::Upgrade},
    {BtnSpeed, "SpeedBtn", Texts::Finish},       {BtnSelectRow, "SelectRowBtn", Texts::WholeRow},
    {BtnRotateRow, "RotateRowBtn", Texts::Turn}, {BtnHall, "HallBtn", Texts::Enter},
    {BtnMagicLab, "MagicLabBtn", Texts::Enter},  {BtnActivity, "ActivityBtn", Texts::Enter},
    {BtnWelfare, "WelfareBtn", Texts::Enter},    {BtnHeroRoom, "HeroRoomBtn", Texts::Enter},
    {BtnHeroGet, "HeroGetBtn", TextGuides},      {BtnHeroSite, "HeroSiteBtn", Texts::Enter},
    {BtnShop, "ShopBtn", Texts::Shop},
};

// --- The display

void CD_MainFrame::_initUI() {
    BaseFrame::_initUI();
    hideBehindWindows(*layout()->GetRoot());
    constexpr std::pair<const char*, Resource::Kind> explained[] = {
        {"ConsortiaCanvs", Resource::GuildPower},
        {"AttrCanvs.WealthCanvs", Resource::GuildWealth},
        {"AttrCanvs.SelfWealthCanvs", Resource::OwnPledges}};
    for (auto [control, resource] : explained) {
        get(control)->setTag(resource);
        onClick(control, &CD_MainFrame::_IconClick);
    }
    for (const char* buff : {"MagicCanvs.MagicCanvs1", "MagicCanvs.MagicCanvs2"})
        onClick(buff, [] { Screens::show("ConsortiaResearchFrame"); });
    onClick("HomeBtn", [] { hill().ReturnHome(); });
    onClick("CanvasShop.ShopCanvs", [] { Screens::show("CD_BuildingShopFrame"); });
    onClick("RoomCanvas", [] {
        ChatFrame::Instance()->DoExpand(false);
        Screens::show("InvitationNotifysFrame");
    });
    static_assert(hasRowForEach(buttons, &Button::kind, BtnInfo, BtnShop));
    for (const Button& button : buttons)
        onClick(std::string("ButtomCanvas.") + button.control, [this, kind = button.kind] { click(kind); });
    m_ownWealth.attach(get<D_Label>("AttrCanvs.SelfWealthCanvs.Label"),
                       [this](int value) { setText("AttrCanvs.SelfWealthCanvs.Label", amountText(value)); });
    NC::AddListener(NC::OwnPledges, [this] { UpdateConSelfWealth(GetMainPlayer()->GetConsortiaWealth()); });
    for (uint32_t invited = NC::FriendApplications; invited <= NC::CoopInvitations; ++invited)
        NC::AddListener(invited, [this] {
            if (IsShow()) showInvitations();
        });
}

void CD_MainFrame::_setText() {
    BaseFrame::_setText();
    for (const Button& button : buttons)
        setText(formatText("ButtomCanvas.%s.NameLabel", button.control), button.caption);
    setText("CanvasShop.ShopCanvs.TxtLabel", Texts::Shop);
}

void CD_MainFrame::_initData() {
    BaseFrame::_initData();
    m_banner = -1;
    hideButtons(false);
    showGuild();
    m_ownWealth.set(GetMainPlayer()->GetConsortiaWealth());
    showInvitations();
    showBuffs();
    SetShopNum(m_shopNum);
}

void CD_MainFrame::Show() {
    BaseFrame::Show();
    Screens::show("ChatFrame");
}

void CD_MainFrame::Close(bool animated) {
    if (!IsShow()) return;
    hideButtons(false);
    m_bannerGlow.stop();
    m_ownWealth.stop();
    Screens::close("ChatFrame", false);
    BaseFrame::Close(animated);
}

void CD_MainFrame::Refresh() {
    if (IsShow()) showGuild();
}

void CD_MainFrame::showGuild() {
    const MSG_RESP_CONSORTIAMYSELF& guild = hill().GetConsortiaMySelf();
    const T_CorpsBannerInfo* banner = guildTables().GetCorpsBannerInfo(guild.banner);
    if (std::exchange(m_banner, guild.banner) != guild.banner) {
        m_bannerGlow.stop();
        if (banner) setPicture("ConsortiaCanvs.FlagImage", banner->ImageIcon);
        if (banner && banner->Cash > 0)
            for (int effect : BannerGlow) m_bannerGlow.add(effect, get("ConsortiaCanvs.FlagImage"));
    }
    setText("ConsortiaCanvs.NameLabel", text(guild.name));
    setText("ConsortiaCanvs.PowerLabel", amountText(guild.battlePower));
    setText("AttrCanvs.WealthCanvs.Label", amountText(guild.wealth));
    show("CanvasShop", Guild::HaveConsortiaAuthority(ConsortiaOpt::Build));
}

void CD_MainFrame::UpdateConSelfWealth(int wealth) {
    if (IsShow()) m_ownWealth.runTo(wealth);
}

void CD_MainFrame::SetShopNum(int count) {
    m_shopNum = count;
    if (!layout()) return;
    show("CanvasShop.ShopCanvs.NumCanvas", count > 0);
    setText("CanvasShop.ShopCanvs.NumCanvas.Label", std::to_string(count));
}

void CD_MainFrame::showInvitations() {
    const int waiting = InvitationNotifysFrame::waiting();
    show("RoomCanvas.NumCanvas", waiting > 0);
    setText("RoomCanvas.NumCanvas.NameLabel", std::to_string(waiting));
}

// Shows the buffs that work now. There is space for two: a third would be drawn in place of the second. An
// empty cell invites the player to choose a buff.
void CD_MainFrame::showBuffs() {
    for (const std::string canvas : {"MagicCanvs.MagicCanvs1", "MagicCanvs.MagicCanvs2"}) {
        show(canvas + ".ImageMagic", false);
        show(canvas + ".ImgAdd");
        setText(canvas + ".TimeLabel", Texts::Choose);
    }
    int place = 1;
    for (auto [id, seconds] : playerDomain->buffs()) {
        const std::string canvas = formatText("MagicCanvs.MagicCanvs%d", place);
        place = 2;
        const T_BuffInfo* buff = guildTables().GetBuffInfo(id);
        show(canvas + ".ImageMagic", buff);
        show(canvas + ".ImgAdd", false);
        if (buff) setPicture(canvas + ".ImageMagic", buff->ImageIcon);
        setText(canvas + ".TimeLabel", FormateDateTime(int64_t(seconds)));
    }
}

void CD_MainFrame::Update() {
    if (!IsShow()) return;
    showBuffs();
    const Building* building = chosen();
    if (building && offers(BtnSpeed) && !building->IsIdle()) showSpeedCost(*building);
}

// --- Buttons of the selected building

void CD_MainFrame::RefreshTipBtn(bool animated) {
    if (!IsShow() || Screens::isPanelOpen() || Screens::isShown("TeamDungeonFrame") ||
        Screens::isShown("TerritoryFrame"))
        return;
    const Building* building = chosen();
    if (!building || !building->GetBuildInfo()) {
        m_aside.comeBack();
        return hideButtons(true);
    }
    hideButtons(false);
    showTitle(*building);
    m_shown = choose(*building);
    ButtonRow::show(controls(), animated,
                    engine::bind(this, [] { StepManager::Instance()->checkStep(true); }));
    if (animated && building->GetNode() && scene())
        m_aside.uncover(scene()->map(), *building->GetNode(), *get("ButtomCanvas.Ground"));
    if (offers(BtnSpeed)) m_speedGlow.play(SpeedGlow, get("ButtomCanvas.SpeedBtn"));
}

void CD_MainFrame::showTitle(const Building& building) {
    const T_BuildInfo& row = *building.GetBuildInfo();
    const std::string name = GetTextInfo(uint32_t(row.NameId));
    show("ButtomCanvas.ButtomTitleLabel");
    setText(
        "ButtomCanvas.ButtomTitleLabel",
        row.Levels.size() > 1 ? formatText(GetTextInfo(Texts::NameAndLevel), name, building.GetLvl()) : name);
}

std::vector<CD_MainFrame::E_CD_BtnFuncType> CD_MainFrame::choose(const Building& building) {
    const bool wholeRow = hill().IsPickedRow();
    std::vector<E_CD_BtnFuncType> kinds;
    if (!wholeRow) kinds.push_back(BtnInfo);
    if (building.isA(HouseKind::HedgeWall) && Guild::HaveConsortiaAuthority(ConsortiaOpt::MoveBuildings))
        kinds.push_back(wholeRow ? BtnRotateRow : BtnSelectRow);
    if (Guild::HaveConsortiaAuthority(ConsortiaOpt::UpgradeBuildings)) addUpgradeButtons(building, kinds);
    switch (kindOf(*building.GetBuildInfo())) {
        case HouseKind::CallingBell: kinds.insert(kinds.end(), {BtnHeroRoom, BtnHeroGet}); break;
        case HouseKind::HeroPorch: kinds.push_back(BtnHeroSite); break;
        case HouseKind::LuggageRoom: kinds.push_back(BtnShop); break;
        case HouseKind::ClubHall: kinds.push_back(BtnHall); break;
        case HouseKind::TinkerRoom: kinds.push_back(BtnMagicLab); break;
        case HouseKind::GameRoom: kinds.push_back(BtnActivity); break;
        case HouseKind::ChestHouse: kinds.push_back(BtnWelfare); break;
        default: break;
    }
    return kinds;
}

void CD_MainFrame::addUpgradeButtons(const Building& building, std::vector<E_CD_BtnFuncType>& kinds) {
    const Player* player = GetMainPlayer();
    if (!building.IsIdle()) {
        if (building.GetWorkTime() <= 0) return;
        showSpeedCost(building);
        return kinds.push_back(BtnSpeed);
    }
    int amount = 0;
    if (hill().IsPickedRow()) {
        const RowUpgrade row = rowUpgrade(AllWalls);
        if (row.walls.empty()) return;
        amount = row.amount;
    } else {
        if (!player->CheckUpgradeBuilding(building)) return;
        amount = player->GetPayInfoBuilding(building.GetBaseID(), building.GetLvl() + 1).amount;
    }
    auto* cost = get<D_Label>("ButtomCanvas.UpgradeBtn.UpgradeCanvas.NumLabel");
    cost->SetText(std::to_string(amount));
    cost->SetColor(amount > Guild::record().wealth ? Red : White);
    kinds.push_back(BtnUpgrade);
}

bool CD_MainFrame::offers(E_CD_BtnFuncType button) const {
    return std::ranges::find(m_shown, button) != m_shown.end();
}

void CD_MainFrame::showSpeedCost(const Building& building) {
    const int amount = Player::BuildingTimeExchange(building);
    auto* cost = get<D_Label>("ButtomCanvas.SpeedBtn.NumLabel");
    cost->SetText(amount ? std::to_string(amount) : GetTextInfo(Texts::Free));
    cost->SetColor(amount > Guild::record().wealth ? Red : White);
}

std::vector<D_Control*> CD_MainFrame::controls() const {
    std::vector<D_Control*> all;
    for (E_CD_BtnFuncType kind : m_shown)
        for (const Button& button : buttons)
            if (button.kind == kind) all.push_back(get(std::string("ButtomCanvas.") + button.control));
    return all;
}

void CD_MainFrame::hideButtons(bool animated) {
    if (!layout()) return;
    m_speedGlow.stop();
    const auto leaving = controls();
    m_shown.clear();
    show("ButtomCanvas.ButtomTitleLabel", false);
    if (animated && !leaving.empty())
        return ButtonRow::drop(leaving, engine::bind(this, [this] {
                                   if (m_shown.empty()) hideButtons(false);
                               }));
    show("ButtomCanvas", false);
    for (const Button& button : buttons) show(std::string("ButtomCanvas.") + button.control, false);
}

void CD_MainFrame::ResetControl() {
    if (IsShow()) hideButtons(false);
}

void CD_MainFrame::click(E_CD_BtnFuncType button) {
    Building* building = chosen();
    if (!building || Guild::record().guildId < 1) return;
    switch (button) {
        case BtnInfo: return CD_BuildingFrame::Instance()->Show(building, CD_BuildingFrame::ItsValues);
        case BtnUpgrade:
            if (hill().IsPickedRow()) return upgradeRow();
            return CD_BuildingFrame::Instance()->Show(building, CD_BuildingFrame::WithNextLevel);
        case BtnSpeed:
            return PayAlertFrame::Instance()->DoPay(PayGuildWealth, Player::BuildingTimeExchange(*building),
                                                    PayFinishWork, {building->GetID()});
        case BtnSelectRow: return scene() ? scene()->SelectAllWall() : void();
        case BtnRotateRow:
            if (scene()) scene()->RotateSelected();
            return;
        case BtnHall: return Screens::show("MyConsortiaFrame");
        case BtnMagicLab: return Screens::show("ConsortiaResearchFrame");
        case BtnActivity: return Screens::show("ConsortiaActivityFrame");
        case BtnWelfare: return Screens::show("ConsortiaWelfareHouseFrame");
        case BtnHeroRoom: return CD_HeroFrame::Instance()->Show(CD_HeroFrame::PageList);
        case BtnHeroGet: return Screens::show("CD_HeroRecruitFrame");
        case BtnHeroSite: return CD_HeroSiteFrame::Instance()->Show(building);
        case BtnShop: return Screens::show("ConsortiaShopFrame");
    }
}

void CD_MainFrame::upgradeRow() {
    const RowUpgrade row = rowUpgrade(PossibleWalls);
    if (Guild::record().wealth < row.amount) return say(Texts::ClubTooPoor);
    if (row.walls.size() > 1)
        return PayAlertFrame::Instance()->DoPay(PayGuildWealth, row.amount, PayUpgradeWalls, row.walls);
    const T_BuildInfo* needed =
        row.missing ? buildingTables().GetBuildInfo(uint16_t(row.missing->First)) : nullptr;
    if (needed)
        say(formatText(GetTextInfo(Texts::NeedsBuilding), GetTextInfo(uint32_t(needed->NameId)),
                       row.missing->Second));
}
