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
constexpr const char* Price = "CanvasMain.SubMitCanvas.NumLabel";
}  // namespace

void BarracksAllBuyAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.SubMitCanvas", [this] {
        if (GetMainPlayer()->GetCredit() < m_price)
            say(Texts::NeedSparks);
        else
            RequestCreateSoldierBatch(m_barracks, true, BatchFinishes);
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
    setText(Price, std::to_string(m_price));
    get<D_Label>(Price)->SetColor(GetMainPlayer()->GetCredit() < m_price ? Red : White);
}

bool BarracksAllBuyAlertFrame::isCanShow() {
    const auto spaceOf = [](const BuildSoldier& entry) {
        const T_SoldierInfo* kind = soldierTables().GetSoldierInfo(entry.soldier);
        return kind ? kind->Space : 0;
    };
    const Training& training = *playerTraining;
    m_barracks.clear();
    float total = 0;
    for (auto [id, building] : GetMainPlayer()->GetBuildingList()) {
        const Training::Queue* queue =
            building->isA(HouseKind::DrillYard) ? training.GetBuildSoldierList(id) : nullptr;
        if (!queue) continue;
        // Soldiers for whom the barracks have no space stay in the queue, and cost nothing.
        int room = Training::capacity(id) - training.trainedSpace(id);
        if (room < spaceOf(queue->front())) continue;
        m_barracks.emplace_back().barracks = uint16_t(id);
        for (const BuildSoldier& entry : *queue) {
            room -= entry.count * spaceOf(entry);
            if (room < 0) break;
            total += entry.seconds;
        }
    }
    m_price = total >= 1 ? Player::SoldierTimeExchange(int(total)) : 0;
    return total >= 1;
}
