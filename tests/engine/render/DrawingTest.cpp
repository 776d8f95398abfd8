// Drawing: order, colours, blending, clips and masks. After a lost surface, the same picture is drawn again.
#include <filesystem>

#include "engine/actions/Actions.h"
#include "engine/files/Files.h"
#include "engine/render/ClippingNode.h"
#include "engine/render/NineSlice.h"
#include "engine/render/ProgressTimer.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/SpriteBatch.h"
#include "engine/render/Viewport.h"
#include "engine/scene/Host.h"
#include "engine/text/Label.h"
#include "engine/views/ScrollView.h"
#include "tests/support/Assets.h"
#include "tests/support/SurfaceTest.h"

namespace {

using namespace engine;

constexpr Color3 black{0, 0, 0}, white{255, 255, 255}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};

struct DrawingTest : SurfaceTest {
    std::string folder = testing::TempDir() + "drawing/";
    std::vector<std::string> before = searchPaths();

    DrawingTest() {
        makeFolder(folder);
        setSearchPaths({folder, shippedAssets()});
        const uint8_t pixel[] = {255, 255, 255, 255};
        Image::create(1, 1, 4, pixel)->savePng(folder + "white.png");
    }
    ~DrawingTest() override {
        viewport = {};
        scene->removeChildren();
        TextureCache::removeAll();
        setSearchPaths(before);
        std::filesystem::remove_all(folder);
    }

    // Returns a coloured rectangle whose bottom left corner is its position.
    static Sprite* block(Rect place, Color3 color) {
        Sprite* sprite = Sprite::create("white.png");
        sprite->setAnchor({0, 0});
        sprite->setPosition(place.origin);
        sprite->setScale(place.size.width, place.size.height);
        sprite->setColor(color);
        return sprite;
    }
    // Returns a picture that no file has: white and blue squares of 40 units.
    static Sprite* chequered() {
        const uint8_t pixels[] = {255, 255, 255, 0, 0, 255, 0, 0, 255, 255, 255, 255};
        Texture* texture = Texture::create(*Image::create(2, 2, 3, pixels));
        texture->setNearest(true);
        Sprite* sprite = Sprite::create(texture);
        sprite->setScale(40);
        sprite->setPosition(300, 300);
        return sprite;
    }
    static NineSlice* whiteSlice() {
        NineSlice* slice = NineSlice::create("white.png");
        slice->setPosition(700, 300);
        slice->setContentSize({50, 50});
        return slice;
    }
    void expectNear(int x, int y, Color3 wanted) {
        Color3 seen = pixel(x, y);
        for (auto [a, b] : {std::pair(seen.r, wanted.r), {seen.g, wanted.g}, {seen.b, wanted.b}})
            EXPECT_NEAR(a, b, 2) << "at " << x << ", " << y;
    }
    std::vector<uint8_t> shown() {
        frame(0);
        Image* image = hostPicture();
        return {image->pixels(), image->pixels() + image->getHeight() * image->rowBytes()};
    }
};

TEST_F(DrawingTest, children_are_drawn_behind_or_in_front_of_their_parent) {
    Sprite* parent = block({100, 100, 1, 1}, red);
    parent->setTextureRect(0, 0, 100, 100);
    parent->setAnchor({0, 0});
    parent->addChild(block({50, 0, 100, 100}, green), -1);
    parent->addChild(block({0, 0, 20, 20}, blue), 0);
    scene->addChild(parent);
    scene->addChild(block({0, 0, 130, 105}, white), -1);
    frame();
    expectNear(225, 150, green);
    expectNear(125, 150, red);
    expectNear(110, 110, blue);
    expectNear(50, 50, white);
    expectNear(300, 50, black);
}

TEST_F(DrawingTest, a_narrower_surface_shows_the_whole_game_between_bars) {
    // The game is half as large, and takes the rows 192 to 576 of the surface.
    viewport = Viewport::fit({1024, 768}, {512, 768});
    EXPECT_EQ(viewport.toGame({256, 384}), (Point{512, 384}));
    EXPECT_EQ(viewport.toGame({0, 192}), (Point{0, 0}));
    scene->addChild(block({0, 0, 1024, 768}, red));
    auto* lowerLeftQuarter = ScrollView::create({512, 384});
    lowerLeftQuarter->getContainer()->addChild(block({0, 0, 1024, 768}, green));
    scene->addChild(lowerLeftQuarter);
    frame();
    for (int y : {185, 583}) expectNear(256, y, black);
    expectNear(250, 378, green);
    for (int x : {4, 508}) expectNear(x, 570, red);
    expectNear(262, 378, red);
}

TEST_F(DrawingTest, sprites_are_tinted_faded_and_blended_as_set) {
    struct {
        const char* name;
        std::function<void(Sprite*)> change;
        Color3 seen;  // on a background of (0, 0, 100)
    } cases[] = {
        {"tint", [](Sprite*) {}, {200, 100, 50}},
        {"half", [](Sprite* s) { s->setOpacity(128); }, {100, 50, 75}},
        {"none", [](Sprite* s) { s->setOpacity(0); }, {0, 0, 100}},
        {"added", [](Sprite* s) { s->setBlend(Blend::One, Blend::One); }, {200, 100, 150}},
        {"grey", [](Sprite* s) { s->setShader("ShaderPositionTextureGray"); }, {95, 95, 95}},
        {"hidden", [](Sprite* s) { s->setVisible(false); }, {0, 0, 100}},
        {"no number", [](Sprite* s) { s->setScaleX(NAN); }, {0, 0, 100}},
    };
    scene->addChild(block({0, 0, 1000, 100}, {0, 0, 100}));
    constexpr int distance = 100;  // distance between two sprites
    int x = 0;
    for (const auto& c : cases) {
        Sprite* sprite = block({float(x), 0, 50, 50}, {200, 100, 50});
        c.change(sprite);
        scene->addChild(sprite);
        x += distance;
    }
    frame();
    x = 25;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        expectNear(x, 25, c.seen);
        x += distance;
    }
}

TEST_F(DrawingTest, sprites_of_a_batch_share_its_blending_except_for_inner_batches) {
    SpriteBatch *outer = SpriteBatch::create("white.png"), *inner = SpriteBatch::create("white.png");
    outer->setBlend(Blend::One, Blend::One);
    inner->addChild(block({0, 0, 50, 50}, green));
    outer->addChild(block({0, 0, 200, 50}, red));
    outer->addChild(inner);
    outer->addChild(block({100, 0, 50, 50}, blue));
    scene->addChild(outer);
    scene->addChild(block({150, 0, 10, 50}, green));
    frame();
    expectNear(25, 25, green);
    expectNear(125, 25, {255, 0, 255});
    expectNear(155, 25, green);
}

TEST_F(DrawingTest, scroll_views_clip_their_content) {
    ScrollView *outer = ScrollView::create({100, 100}), *inner = ScrollView::create({100, 100});
    outer->setPosition(100, 100);
    inner->setPosition(50, 50);
    inner->getContainer()->addChild(block({-500, -500, 1000, 1000}, red));
    outer->getContainer()->addChild(inner);
    Node* parent = Node::create();
    parent->setScale(2);
    parent->addChild(outer);
    scene->addChild(parent);
    frame();
    // Only the part that both views show is drawn, from 300 to 400 on both axes.
    expectNear(295, 295, black);
    expectNear(305, 305, red);
    expectNear(395, 395, red);
    expectNear(405, 395, black);
}

TEST_F(DrawingTest, masks_clip_their_content) {
    int x = 500;
    for (bool inverted : {false, true}) {
        ClippingNode* clip = ClippingNode::create(block({10, 10, 30, 30}, white));
        clip->setInverted(inverted);
        clip->setPosition(float(x), 0);
        clip->addChild(block({0, 0, 100, 100}, green));
        // A mask within a mask: both count.
        ClippingNode* nested = ClippingNode::create(block({30, 0, 30, 100}, white));
        nested->addChild(block({0, 0, 100, 100}, blue));
        clip->addChild(nested);
        scene->addChild(clip);
        x += 200;
    }
    scene->addChild(block({900, 0, 10, 10}, red));  // what is drawn after the clipped nodes isn't clipped
    frame();
    expectNear(520, 20, green);
    expectNear(535, 20, blue);
    expectNear(555, 20, black);
    // With the inverted mask:
    expectNear(720, 20, black);
    expectNear(735, 20, black);
    expectNear(755, 20, blue);
    expectNear(780, 20, green);
    expectNear(905, 5, red);
}

TEST_F(DrawingTest, what_is_drawn_into_a_picture_can_be_erased_from_it) {
    RenderTexture* canvas = RenderTexture::create(100, 50);
    canvas->clear(0, 0, 0, 0);
    canvas->draw(block({0, 0, 100, 20}, red));
    Sprite* hole = block({0, 0, 50, 10}, white);
    hole->setBlend(Blend::Zero, Blend::OneMinusSourceAlpha);
    canvas->draw(hole);
    canvas->setPosition(200, 100);  // the position of its middle
    scene->addChild(block({150, 75, 100, 50}, blue));
    scene->addChild(canvas);
    frame();
    expectNear(160, 80, blue);
    expectNear(160, 90, red);
    expectNear(240, 80, red);
    expectNear(240, 120, blue);
}

TEST_F(DrawingTest, a_fade_in_started_by_a_touch_is_invisible_at_once) {
    struct Fader : Layer {
        Node* picture;
        bool touchBegan(Touch*) override { return picture->run(FadeIn::create(1)); }
    };
    auto* fader = autoreleased(new Fader);
    scene->addChild(fader->picture = block({0, 0, 100, 100}, red));
    scene->addChild(fader);
    fader->setTouchEnabled(true);
    frame();
    expectNear(50, 50, red);
    touch(Down, 50, 50);
    expectNear(50, 50, black);
}

TEST_F(DrawingTest, after_a_lost_surface_the_same_picture_is_drawn_again) {
    Label* label = Label::create("Fogwick 雾", "Arial", 40);
    label->setPosition(500, 500);
    ProgressTimer* timer = ProgressTimer::create(block({0, 0, 1, 1}, green));
    timer->setPosition(800, 300);
    timer->setScale(60);
    timer->setPercentage(30);
    ClippingNode* clip = ClippingNode::create(block({10, 10, 30, 30}, white));
    clip->addChild(block({0, 0, 100, 100}, blue));
    for (Node* node : std::initializer_list<Node*>{chequered(), label, whiteSlice(), timer, clip})
        scene->addChild(node);

    const std::vector<uint8_t> first = shown();
    expectNear(290, 290, blue);
    expectNear(301, 301, blue);
    const int surface = Renderer::shared().surface();
    Renderer::shared().surfaceCreated();  // only its size has changed: nothing is loaded again
    EXPECT_EQ(Renderer::shared().surface(), surface);
    for (int i = 0; i < 2; ++i) {
        loseSurface();
        EXPECT_TRUE(first == shown());
    }
}

TEST_F(DrawingTest, a_render_texture_can_be_drawn_again_after_a_lost_surface) {
    RenderTexture* canvas = RenderTexture::create(50, 50);
    canvas->clear(1, 0, 0, 1);
    scene->addChild(canvas);
    frame();
    loseSurface();
    frame();
    canvas->clear(0, 1, 0, 1);
    frame();
    expectNear(10, 10, green);
}

TEST_F(DrawingTest, a_file_that_is_missing_after_a_lost_surface_is_replaced_by_no_other_picture) {
    scene->addChild(whiteSlice());
    scene->addChild(chequered());
    frame();
    std::filesystem::remove(folder + "white.png");
    loseSurface();
    frame();
    expectNear(700, 300, black);
}

}  // namespace
