#include "Classes/UI/Barracks/BarracksAllBuyAlertFrame.h"

#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/LostSoldiers.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/Widgets/D_Label.h"

using namespace engine;

namespace {
enum : uint32_t { TextTitle = 1638, TextTip = 60539 };
constexpr const char* PriceLabel = "CanvasMain.SubMitCanvas.NumLabel";
}  // namespace

void BarracksAllBuyAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.SubMitCanvas", [this] {
        if (player().GetCredit() < m_price)
            say(Texts::NeedSparks);
        else
            finishTraining();
        Close(true);
    });
}

void BarracksAllBuyAlertFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.TipLabel", TextTip);
}

void BarracksAllBuyAlertFrame::_initData() {
    FormBase::_initData();
    setText(PriceLabel, std::to_string(m_price));
    get<D_Label>(PriceLabel)->SetColor(enoughColor(player().GetCredit() >= m_price));
}

bool BarracksAllBuyAlertFrame::isCanShow() {
    const auto spaceOf = [](const BuildSoldier& entry) {
        const T_SoldierInfo* kind = soldierTables().GetSoldierInfo(entry.soldier);
        return kind ? kind->Space : 0;
    };
    const Training& training = *playerTraining;
    m_barracks.clear();
    float seconds = 0;  // of training that can be bought
    for (auto [id, building] : player().GetBuildingList()) {
        const Training::Queue* queue =
            building->isA(HouseKind::DrillYard) ? training.GetBuildSoldierList(id) : nullptr;
        if (!queue) continue;
        int room = Training::capacity(id) - training.trainedSpace(id);
        // The request names each barracks with room for one more soldier, even if no whole entry fits.
        if (room < spaceOf(queue->front())) continue;
        m_barracks.emplace_back().barracks = uint16_t(id);
        // Counts as the server does: an entry that doesn't fit as a whole stays in the queue with all later
        // ones, and they cost nothing.
        for (const BuildSoldier& entry : *queue) {
            room -= entry.count * spaceOf(entry);
            if (room < 0) break;
            seconds += entry.seconds;
        }
    }
    const bool canFinish = seconds >= 1;
    m_price = canFinish ? Player::SoldierTimeExchange(int(seconds)) : 0;
    return canFinish;
}

void BarracksAllBuyAlertFrame::finishTraining() const {
    constexpr bool sparksPay = true;
    RequestCreateSoldierBatch(m_barracks, sparksPay, BatchFinishes);
}
