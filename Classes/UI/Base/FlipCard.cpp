#include "Classes/UI/Base/FlipCard.h"

#include "Classes/Widgets/D_Control.h"
#include "engine/actions/Actions.h"

using namespace engine;

void flipCard(D_Control* from, D_Control* to, std::function<void()> turned) {
    constexpr float half = 0.15f;  // seconds
    const auto turn = [from, to, turned = std::move(turned)] {
        from->setVisible(false);
        from->setScale(1);
        to->setVisible(true);
        to->setScale(0, 1);
        to->run(ScaleTo::create(half, 1, 1));
        if (turned) turned();
    };
    from->stopActions();
    from->run(Sequence::create({ScaleTo::create(half, 0, 1), Call::create(bind(from, turn))}));
}
