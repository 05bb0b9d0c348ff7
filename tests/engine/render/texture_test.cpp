/*
 * Writes a small texture to a PNG in the temporary directory and reads it back, checking that
 * size, orientation and alpha survive.
 */
#include "engine/render/texture.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// Rows run upwards in memory and downwards in files.
TEST(Texture, FileKeepsWhatIsUp) {
    const auto file = std::filesystem::temp_directory_path() / "parapet_texture_test.png";
    Texture texture(2, 3);
    // With height 3, y = 2 is the top row; a flip in only one direction would bring this pixel
    // back at y = 0.
    texture.SetPixel(0, 2, {255, 0, 0, 255});
    texture.SetPixel(1, 0, {1, 2, 3, 4});
    texture.WritePng(file);
    const auto read = Texture::FromFile(file);
    std::filesystem::remove(file);
    ASSERT_EQ(read->GetWidth(), 2);
    ASSERT_EQ(read->GetHeight(), 3);
    EXPECT_EQ(read->GetPixel(0, 2), ColorBytes(255, 0, 0, 255));
    EXPECT_EQ(read->GetPixel(1, 0), ColorBytes(1, 2, 3, 4));
    EXPECT_THROW(Texture::FromFile("no_such_file.png"), std::runtime_error);
}

}  // namespace
}  // namespace engine
