#include "Classes/UI/Town/BuildUpgradeAddTimeFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {
constexpr uint16_t FirstHourglass = Hourglass5, LastHourglass = 20;  // the ids between are hourglasses, too
enum : uint32_t { TextTitle = 34833, TextDone = 40097, TextLeft = 60314 };

// Such as "1d2h" or "15m".
std::string shortTime(int minutes) {
    constexpr int hour = 60, day = 24 * hour;
    std::string text;
    for (auto [amount, unit] :
         {std::pair{minutes / day, 'd'}, {minutes % day / hour, 'h'}, {minutes % hour, 'm'}})
        if (amount) text += std::to_string(amount) + unit;
    return text;
}
}  // namespace

int BuildUpgradeAddTimeFrame::GetSpeedItemNum() {
    int count = 0;
    for (uint16_t item = FirstHourglass; item <= LastHourglass; ++item)
        count += CItemMgr::Instance()->GetItemNumByID(item);
    return count;
}

void BuildUpgradeAddTimeFrame::_initUI() {
    FormBase::_initUI();
    find(m_items, "CanvasMain.BoxListBox");
    onClick("CanvasMain.BtnFormation", &BuildUpgradeAddTimeFrame::_finishClick);
    onClick("CanvasMain.NextCanvs", &BuildUpgradeAddTimeFrame::_nextClick);
}

void BuildUpgradeAddTimeFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.BtnFormation.FreeLabel", Texts::Free);
    setText("CanvasMain.BuildCanvs.TimeTitle", TextLeft);
}

Building* BuildUpgradeAddTimeFrame::building() const { return GetMainPlayer()->GetBuilding(m_building); }

void BuildUpgradeAddTimeFrame::ShowBuilding(Building* building) {
    m_building = building ? building->GetID() : 0;
    Show();
}

void BuildUpgradeAddTimeFrame::Close(bool animated) {
    if (D_Control* gain = optional("CanvasMain.BuildCanvs.SpeedLabel")) gain->setVisible(false);
    FormBase::Close(animated);
}

void BuildUpgradeAddTimeFrame::Reflash(int32_t building) {
    if (!IsShow() || building != m_building) return;
    _initData();
    GameFrame::Instance()->ResetControl();
}

void BuildUpgradeAddTimeFrame::_initData() {
    FormBase::_initData();
    const Building* shown = building();
    if (!shown || !shown->GetBuildInfo()) return;
    constexpr float scale = 0.7f;
    showBuildingPicture(get("CanvasMain.BuildCanvs.BuildingImg"), shown->GetBaseID(), shown->GetNodeLvl(),
                        scale);
    setText("CanvasMain.BuildCanvs.NameLabel",
            formatText(GetTextInfo(Texts::NameAndLevel), GetTextInfo(uint32_t(shown->GetBuildInfo()->NameId)),
                       shown->GetLvl()));
    show("CanvasMain.BuildCanvs.SpeedLabel", false);
    ReflashItem();
    show("CanvasMain.NextCanvs", nextAtWork());
    // Nothing has to be paid for a finished building.
    show("CanvasMain.BtnFormation", !shown->IsIdle());
    if (!shown->IsIdle()) return Update(0);
    setText("CanvasMain.BuildCanvs.TimeLabel", TextDone);
    Close(true);
}

void BuildUpgradeAddTimeFrame::ReflashItem() {
    const Building* shown = building();
    if (!IsShow() || !shown) return;
    m_items->RemoveAll();
    for (uint16_t id = FirstHourglass; id <= LastHourglass; ++id) {
        const int count = CItemMgr::Instance()->GetItemNumByID(id);
        const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
        if (count < 1 || !item) continue;
        D_Canvas* row = m_items->Append()->Find<D_Canvas>("ItemCanvs");
        row->Find<D_Label>("Label")->SetTextId(uint32_t(item->NameId));
        row->Find<D_Image>("IconCanvs.Img")->SetImage(item->IconPath);
        row->Find<D_Label>("IconCanvs.Label")->SetText(std::to_string(count));
        auto* use = row->Find<D_Canvas>("BtnUse");
        use->Find<D_Label>("Label")->SetTextId(Texts::Use);
        use->setTag(id);
        onClick(use, &BuildUpgradeAddTimeFrame::_useClick);
        use->SetTouchEnable(!shown->IsIdle());
        use->Find<D_Image>("Img")->SetGray(shown->IsIdle());
    }
}

void BuildUpgradeAddTimeFrame::Update(float) {
    const Building* shown = IsShow() ? building() : nullptr;
    if (!shown || shown->IsIdle()) return;
    if (shown->GetWorkTime() <= 0) return Close(true);
    setText("CanvasMain.BuildCanvs.TimeLabel", timeLeft(shown->GetWorkTime()));
    const int credits = Player::BuildingTimeExchange(*shown);
    show("CanvasMain.BtnFormation.FreeLabel", credits == 0);
    show("CanvasMain.BtnFormation.CanvsCash", credits != 0);
    setText("CanvasMain.BtnFormation.CanvsCash.Num", std::to_string(credits));
}

void BuildUpgradeAddTimeFrame::Server_RespSpeedBuildItem(int32_t building) {
    if (!IsShow()) return;
    GameFrame::Instance()->ResetControl();
    const T_ItemInfo* used = itemTables().GetItemDBInfo(std::exchange(m_used, uint16_t(0)));
    if (building != m_building || !used) return;
    showGain(used->Data);  // `Data` of an hourglass is in minutes
    Update(0);
}

void BuildUpgradeAddTimeFrame::showGain(int minutes) {
    constexpr float seconds = 1;
    auto* gain = get<D_Label>("CanvasMain.BuildCanvs.SpeedLabel");
    D_Control* time = get("CanvasMain.BuildCanvs.TimeLabel");
    const auto height = float(gain->Height());
    gain->stopActions();
    gain->StopFadeOut();
    gain->setOpacity(UINT8_MAX);
    gain->setVisible(true);
    gain->SetText("-" + shortTime(minutes));
    gain->setPosition(time->getPositionX(), time->getPositionY() - height);
    gain->FadeOut(seconds);
    gain->run(Sequence::create(MoveBy::create(seconds, {0, height}),
                               Call::create(bind(gain, [](Node* over) { over->setVisible(false); }))));
}

void BuildUpgradeAddTimeFrame::_useClick(D_Control* button) {
    m_used = uint16_t(button->getTag());
    constexpr uint16_t count = 1;
    GetMainPlayer()->SpeedBuildingItem(m_building, m_used, count);
}

void BuildUpgradeAddTimeFrame::_finishClick(D_Control*) {
    const Building* shown = building();
    Close(true);
    if (shown)
        PayAlertFrame::Instance()->DoPay(PayCredits, Player::BuildingTimeExchange(*shown), PayFinishWork,
                                         {m_building}, this);
}

// Returns the next building at which work goes on, apart from tents and wild objects. After the last one,
// begins again with the first. Null: there is no other.
Building* BuildUpgradeAddTimeFrame::nextAtWork() const {
    Building* first = nullptr;
    for (auto [id, building] : GetMainPlayer()->GetBuildingList()) {
        const bool ofTheTown = !building->isA(HouseType::Wild) && !building->isA(HouseType::Tent);
        if (id == m_building || !ofTheTown || building->IsIdle() || building->GetWorkTime() <= 0) continue;
        if (id > m_building) return building;
        if (!first) first = building;
    }
    return first;
}

void BuildUpgradeAddTimeFrame::_nextClick(D_Control*) {
    Building* next = nextAtWork();
    if (!next) return;
    m_building = next->GetID();
    _initData();
    GetMainPlayer()->MoveNodeByBuilding(next);
    GameFrame::Instance()->ResetControl();
}

void BuildUpgradeAddTimeFrame::ShowFor(const ScreenTarget& target) {
    if (Building* building = GetMainPlayer()->GetBuilding(target.building)) ShowBuilding(building);
}
