#include "Classes/UI/Festivals/FestExchangePopFrame.h"

#include <algorithm>

#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Festivals/FestivalFrame.h"

namespace {
constexpr int AboveScreens = -3, HeldStep = 5;
enum : uint32_t { TextHowOften = 2207 };
}  // namespace

FestExchangePopFrame::FestExchangePopFrame() : BaseFrame("FestExchangePop.xml") { m_bCenter = true; }

void FestExchangePopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    m_count.init(this, get<D_Canvas>("PopFrame.CanvasMain"), [] {});
    m_count.holdBy(HeldStep);
    onClick("PopFrame.CloseImg", [this] { Close(); });
    onClick("PopFrame.CanvasMain.ComfirmBtn", [this] {
        Close();
        playerFestivals->MyRequestFestivalExchange(m_festival, m_exchange, m_count.count(), {},
                                                   FestivalFrame::Instance());
    });
}

void FestExchangePopFrame::_setText() {
    BaseFrame::_setText();
    setText("PopFrame.TitleLabel", Texts::OneMoment);
    setText("PopFrame.CanvasMain.ExchangeTitle", TextHowOften);
    setText("PopFrame.CanvasMain.ComfirmBtn.Label", Texts::Swap);
}

// As far as the costs, the room for what they bring and the limit reach.
int FestExchangePopFrame::most() const {
    const FestivalExchange* exchange = playerFestivals->GetFestivalExchange(m_festival, m_exchange);
    int64_t most = UINT16_MAX;
    if (!exchange) return 0;
    for (const Goods& cost : PlayerFestival::filled(exchange->costs))
        most = std::min(most, PlayerFestival::GetFestivalResNum(cost) / cost.amount);
    for (const Goods& reward : PlayerFestival::filled(exchange->rewards))
        if (const int64_t room = PlayerFestival::roomFor(reward); room >= 0)
            most = std::min(most, room / reward.amount);
    if (exchange->limit)
        most = std::min<int64_t>(
            most, exchange->limit - playerFestivals->GetFestivalExchangeNum(m_festival, m_exchange));
    return int(std::max<int64_t>(most, 0));
}

void FestExchangePopFrame::Show(int festival, int exchange) {
    if (!playerFestivals->GetFestivalExchange(festival, exchange)) return;
    m_festival = festival;
    m_exchange = exchange;
    Show();
    const int most = this->most();
    m_count.start(most, std::min(most, 1));
}
