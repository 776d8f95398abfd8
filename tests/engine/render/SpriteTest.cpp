// Pictures and their reference counts, without a surface.
#include <unistd.h>

#include <filesystem>

#include "engine/files/Files.h"
#include "engine/render/NineSlice.h"
#include "engine/render/SheetCache.h"
#include "engine/render/Sprite.h"
#include "tests/support/EngineTest.h"

namespace {

using namespace engine;

// Gives each test a folder with a picture of 64 x 32, found as "a.png" through the search paths.
// Tests can write further files into the folder, as it is deleted with its content.
struct SpriteTest : EngineTest {
    std::string folder = testing::TempDir() + "sprites/";
    // Initialised before the constructor's body runs, so it holds the paths without the test's
    // folder and the destructor can put them back.
    std::vector<std::string> before = searchPaths();

    SpriteTest() {
        makeFolder(folder);
        constexpr bool front = true;
        addSearchPath(folder, front);
        Image::create(64, 32, 4)->savePng(folder + "a.png");
    }
    ~SpriteTest() override {
        setSearchPaths(before);
        std::filesystem::remove_all(folder);
        // The cache outlives the fixture. Textures left in it could be handed to the next test
        // under the same name.
        TextureCache::removeAll();
    }
};

TEST_F(SpriteTest, a_texture_in_use_is_kept_and_an_unused_one_deleted) {
    Texture* texture = TextureCache::load("a.png");
    ASSERT_TRUE(texture);
    // This one reference is the cache's own; the plain pointer in the test doesn't count.
    EXPECT_EQ(texture->retainCount(), 1);
    Ptr<SpriteFrame> frame = SpriteFrame::create(texture, {0, 0, 64, 32});
    EXPECT_EQ(texture->retainCount(), 2);
    auto sprite = Ptr<Sprite>::adopt(new Sprite);
    sprite->setFrame(frame);
    EXPECT_EQ(texture->retainCount(), 3);
    // The sprite was held by this pointer alone, so it is deleted at once and gives its reference
    // to the texture back.
    sprite = nullptr;
    EXPECT_EQ(texture->retainCount(), 2);

    // The frame still holds the texture, with a count of 2, so the clean-up must leave it and the
    // next load must return the same object.
    TextureCache::removeUnused();
    EXPECT_EQ(TextureCache::load("a.png"), texture);
    frame = nullptr;
    // SpriteFrame::create leaves a reference in the pool. Until the pool is emptied, the frame
    // lives on and keeps the texture in use.
    emptyPool();
    // A weak pointer doesn't add to the count, so it can watch the deletion without preventing it.
    Weak<Texture> known(texture);
    TextureCache::removeUnused();
    EXPECT_FALSE(known.get());
}

TEST_F(SpriteTest, pictures_are_preloaded_even_if_earlier_ones_were_never_used) {
    constexpr int count = 5;  // five pictures of 16 MB are more than the game keeps in memory
    // 2,048 x 2,048 pixels of 4 bytes are 16 MiB in memory. The file is encoded once and the hard
    // links give it further names, so the cache sees five separate pictures.
    Image::create(2'048, 2'048, 4)->savePng(folder + "0.png");
    for (int i = 1; i < count; ++i)
        std::filesystem::create_hard_link(folder + "0.png", folder + std::to_string(i) + ".png");
    for (int i = 0; i < count; ++i) TextureCache::preload(std::to_string(i) + ".png");
    // Waits at least 20 seconds before it gives up, so a preload that waits for room for ever
    // fails the test instead of hanging it.
    for (int ms = 0; ms < 20'000 && TextureCache::isReading(); ++ms) usleep(1'000);
    EXPECT_FALSE(TextureCache::isReading());
}

TEST_F(SpriteTest, a_picture_preloaded_for_the_next_screen_survives_the_closing_one) {
    Texture* shown = TextureCache::load("a.png");
    // The texture is loaded already, so this call has nothing to read; it has to be remembered as
    // a claim that outlasts one removal.
    TextureCache::preload("a.png");
    TextureCache::remove(shown);  // as the closing screen does
    EXPECT_EQ(TextureCache::load("a.png"), shown);
    Weak<Texture> known(shown);
    // The claim is used up by now, so this second removal deletes the texture.
    TextureCache::remove(shown);  // as the new screen does at its end
    EXPECT_FALSE(known.get());
}

TEST_F(SpriteTest, a_sprite_without_its_picture_draws_nothing_until_one_is_loaded) {
    // A missing picture still gives a sprite, never null, so callers can use the result without a
    // check. NineSlice differs and returns null.
    for (Sprite* sprite : {Sprite::create("none.png"), Sprite::create("none.png", Rect(0, 0, 9, 9)),
                           Sprite::createWithFrame("none"), Sprite::create(static_cast<Texture*>(nullptr))})
        EXPECT_EQ(sprite->getContentSize(), Size());
    EXPECT_FALSE(NineSlice::create("none.png"));

    Sprite* sprite = Sprite::create("none.png");
    scene->addChild(sprite);
    // The width is 0, so the scale becomes infinite. Drawing and the conversion of points must
    // cope with that: no quad is drawn and the sprite contains no point.
    sprite->setScale(100 / sprite->getContentSize().width);  // to fill a box of 100
    sprite->setBlend(Blend::SourceAlpha, Blend::One);
    frame();
    EXPECT_FALSE(Rect({}, sprite->getContentSize()).contains(sprite->toLocal({0, 0})));
    EXPECT_EQ(Renderer::shared().quadCount(), 0u);

    EXPECT_TRUE(sprite->init("a.png"));
    EXPECT_EQ(sprite->getContentSize(), (Size{64, 32}));
    // Replaces the infinite scale from above, which loading a picture doesn't reset.
    sprite->setScale(1);
    frame();
    EXPECT_EQ(Renderer::shared().quadCount(), 1u);
    EXPECT_EQ(sprite->getBlend(), (Blend{Blend::SourceAlpha, Blend::One}));
    // A failed init reports false. The blend set before any picture was there must survive both
    // this and the next successful one.
    EXPECT_FALSE(sprite->init("none.png"));
    sprite->init("a.png");
    EXPECT_EQ(sprite->getBlend(), (Blend{Blend::SourceAlpha, Blend::One}));
}

TEST_F(SpriteTest, colour_and_opacity_reach_children_only_if_cascading_is_enabled) {
    Sprite *parent = Sprite::create("a.png"), *child = Sprite::create("a.png");
    parent->addChild(child);
    // Cascading is off by default, so the child keeps showing its own values under a black, fully
    // transparent parent.
    parent->setOpacity(0);
    parent->setColor({0, 0, 0});
    EXPECT_EQ(child->getDisplayedOpacity(), 255);
    EXPECT_EQ(child->getDisplayedColor(), Color3());

    parent->setOpacity(128);
    // Enabled after the parent's opacity was set, so switching it on must itself update the
    // children. The child then shows 128 x 128 / 255 = 64, while its own value stays 128.
    parent->setCascadeOpacityEnabled(true);
    child->setOpacity(128);
    EXPECT_EQ(child->getDisplayedOpacity(), 64);
    EXPECT_EQ(child->getOpacity(), 128);
    // Switching it off must undo the effect at once, without a new call to setOpacity.
    parent->setCascadeOpacityEnabled(false);
    EXPECT_EQ(child->getDisplayedOpacity(), 128);
}

// --- Sprite sheets

std::string sheet(const std::string& frames) {
    // The sheet names no picture; a.plist shares its base name with the fixture's a.png, whose 64
    // x 32 pixels limit the frames.
    return "<plist><dict><key>frames</key><dict>" + frames + "</dict></dict></plist>";
}

// Returns the description of a frame in a sheet. `more`: further keys and values.
std::string entry(const std::string& name, const std::string& rect, const std::string& more = "") {
    return "<key>" + name + "</key><dict><key>frame</key><string>" + rect + "</string>" + more + "</dict>";
}

TEST_F(SpriteTest, a_sprite_sheet_skips_invalid_frames) {
    // "good" ends at 32 + 32 = 64 and just fits. "turned" lies on its side and takes 60 x 20
    // pixels of the picture; "below" has the same numbers without the turn and would need a height
    // of 60. "outside" would end at 40 + 32 = 72.
    writeFile(
        folder + "a.plist",
        sheet(entry("good", "{{32,0},{32,32}}",
                    "<key>offset</key><string>{4,-2}</string>"
                    "<key>sourceSize</key><string>{48,40}</string>") +
              entry("turned", "{{0,0},{20,60}}", "<key>rotated</key><true/>") +
              entry("outside", "{{40,0},{32,32}}") + entry("below", "{{0,0},{20,60}}") +
              entry("negative", "{{0,0},{-1,5}}") + entry("nan", "{{nan,0},{1,1}}") + entry("text", "x")));
    SheetCache::add("a.plist");
    // Adding a sheet twice must not count twice: the single removal at the end takes its frames
    // away.
    SheetCache::add("a.plist");
    ASSERT_TRUE(SheetCache::frame("good"));
    // The size is sourceSize, not that of the rectangle. The margins around the 32 x 32 picture
    // are (48 - 32) / 2 = 8 and (40 - 32) / 2 = 4, to which the offset is added below.
    EXPECT_EQ(Sprite::createWithFrame("good")->getContentSize(), (Size{48, 40}));
    // The picture is in the middle of the sprite, moved by its offset.
    EXPECT_EQ(Sprite::createWithFrame("good")->pictureBox(), Rect(8 + 4, 4 - 2, 32, 32));
    // The size is that of the upright picture, although it is stored turned.
    EXPECT_EQ(Sprite::createWithFrame("turned")->getContentSize(), (Size{20, 60}));
    for (const char* name : {"outside", "below", "negative", "nan", "text"})
        EXPECT_FALSE(SheetCache::frame(name)) << name;
    SheetCache::remove("a.plist");
    EXPECT_FALSE(SheetCache::frame("good"));
}

TEST_F(SpriteTest, a_sprite_sheet_that_was_cut_off_can_be_added_again_when_it_is_complete) {
    writeFile(folder + "a.plist", "<plist><dict><key>frames</key><dict>");  // cut off
    // This attempt must not mark the sheet as added, or the second call would be ignored like a
    // repeated one.
    SheetCache::add("a.plist");
    writeFile(folder + "a.plist", sheet(entry("good", "{{0,0},{8,8}}")));
    SheetCache::add("a.plist");
    EXPECT_TRUE(SheetCache::frame("good"));
    // The destructor of SpriteTest clears textures but not sheets, so the test takes its own sheet
    // out.
    SheetCache::remove("a.plist");
}

}  // namespace
