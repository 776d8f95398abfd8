// Builders: each construction, upgrade and removal that takes time needs one. Here are their number, the
// prices of their work, and what speeds it up.
#include <algorithm>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextTakeBasket = 10304,
    TextInYourBag = 34822,
    TextSomeCoins = 994345,
    TextSomeDew = 994346
};

bool isBusy(const Building& building) { return !building.IsIdle() && building.GetWorkTime() > 0; }

void RespAddBuildingQueue(const MSG_RESP_ADDBUILDINGQUEUE& message) {
    GetMainPlayer()->SetBuildingQueueMax(message.builders);
    GetMainPlayer()->UpdatePlayerData(VipChanged);
}

void RespSpeedBuildItem(const MSG_RESP_SPEEDBUILDITEM& m) {
    Building* building = GetMainPlayer()->GetBuilding(m.building);
    if (!building) return;
    building->SetWorkTime(m.seconds);
    GetMainPlayer()->UpdateBuildingInfo(building);
    TownNews::speedUpUsed(m.building);
}

void RespFillStorageCredit(const MSG_RESP_FILLSTORAGECREDIT& message) {
    Player* player = GetMainPlayer();
    const int newBaskets = message.status & ~player->GetShopStauts();
    if (newBaskets) say(TextInYourBag);
    player->SetShopStauts(message.status);
}

}  // namespace

// The factor for the prices of upgrades, which pets can lower.
float Player::_getUpgradeBuildingPayRatio() const { return Player_Pet::Instance()->factor(PetsBuildPrice); }

int Player::GetBuildingQueueNum() const {
    int busy = 0;
    for (auto [id, building] : GetBuildingList()) busy += isBusy(*building);
    return busy;
}

int Player::GetUpgradeBuildingCount() const {
    int busy = 0;
    for (auto [id, building] : GetBuildingList())
        busy += isBusy(*building) && !building->isA(HouseType::Wild);
    return busy;
}

int Player::GetMinSpeedTimeExchange() const {
    int least = -1;
    for (auto [id, building] : GetBuildingList()) {
        if (building->GetWorkTime() <= 0 || !building->GetBuildInfo() || building->isA(HouseType::Wild))
            continue;
        const int credits = BuildingTimeExchange(*building);
        if (least < 0 || credits < least) least = credits;
    }
    return std::max(least, 0);
}

PayInfo Player::GetPayInfoBuilding(uint16_t baseId, int level) const {
    PayInfo pay;
    const T_BuildInfo* row = buildingTables().GetBuildInfo(baseId);
    const T_BuildLvlInfo* step = row ? buildingTables().GetBuildLvlInfo(baseId, uint8_t(level)) : nullptr;
    if (!step) return pay;
    const auto price = [&](int kind, double amount, int holding) {
        pay.kind = kind;
        pay.amount = int(amount);
        pay.remainder = holding - pay.amount;
    };
    // The guild pays for the buildings of its domain.
    if (baseId > LastHomeBuilding) {
        price(PayGuildWealth, step->Upgrade_Gold, std::max(GetConsortiaMySelf().wealth, 0));
        return pay;
    }
    const bool isUpgrade = level > 1 && typeOf(*row) != HouseType::Wild;
    const float factor = isUpgrade ? _getUpgradeBuildingPayRatio() : 1;
    if (step->Upgrade_Gold) {
        price(PayMoney, float(step->Upgrade_Gold) * factor, GetMoney());
    } else if (step->Upgrade_Crystal) {
        price(PayCrystal, float(step->Upgrade_Crystal) * factor, GetCrystal());
    } else if (step->Upgrade_Point) {
        pay.kind = PayCredits;
        pay.amount = int(step->Upgrade_Point);
    } else if (step->Upgrade_Honor) {
        price(PayGuildWealth, step->Upgrade_Honor, GetConsortiaWealth());
    } else if (step->UpgradeItemId && step->UpgradeItemNum) {
        pay.kind = PayItem;
        pay.amount = step->UpgradeItemNum;
        pay.item = step->UpgradeItemId;
    }
    if (pay.remainder < 0) pay.credits = ProduceExchange(-pay.remainder, pay.kind);
    return pay;
}

int Player::GetAddQueueCredit() const {
    if (GetBuildingQueueMax() >= MostBuilders) return 0;
    return buildingTables().GetAddQueueCredit(uint8_t(GetBuildingCreditQueueNum()));
}

void Player::RequestAddBuildingQueue() { sendOnce(request(1328)); }

void Player::SpeedBuildingItem(int32_t id, uint16_t item, uint16_t count) {
    auto m = request<MSG_REQUEST_SPEEDBUILDITEM>();
    m.building = id;
    m.item = item;
    m.count = count;
    sendOnce(m);
}

void Player::FillStorageCredit(int kind, int amount) {
    auto m = request<MSG_REQUEST_FILLSTORAGECREDIT>();
    m.kind = kind;
    m.amount = amount;
    sendOnce(m);
}

static bool fillStore(const PaidArgs& a) {
    const int64_t kind = a[0], amount = a[1], basket = a[2];
    if (kind == FillBasket && a.size() < 3) return false;  // the basket's id is missing
    GetMainPlayer()->FillStorageCredit(kind, kind == FillBasket ? basket : amount);
    return true;
}

static PaidQuestion askToFill(int kind, int64_t amount) {
    if (kind == FillBasket) return {GetTextInfo(TextTakeBasket), GetTextInfo(TextTakeBasket)};
    const bool isDew = kind == FillDew;
    return {formatText(GetTextInfo(Texts::BuyWithSparks), amountText(amount),
                       GetTextInfo(isDew ? TextSomeDew : TextSomeCoins)),
            formatText(GetTextInfo(Texts::OnlyName), GetTextInfo(isDew ? Texts::Dew : Texts::Coins))};
}

void InstallBuilders() {
    PaidActions::on(PayBuilder, [](const PaidArgs&) { GetMainPlayer()->RequestAddBuildingQueue(); });
    PaidActions::on(PayFillStore, {.run = fillStore, .question = askToFill});
    Messages::on<MSG_RESP_FILLSTORAGECREDIT>(RespFillStorageCredit);
    Messages::on<MSG_RESP_ADDBUILDINGQUEUE>(RespAddBuildingQueue);
    Messages::on<MSG_RESP_SPEEDBUILDITEM>(RespSpeedBuildItem);
}
