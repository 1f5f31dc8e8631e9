#include "engine/image/formats/Formats.h"

#include <csetjmp>
#include <cstdio>   // jpeglib.h uses it
#include <cstdlib>
#include <cstring>

#include <jerror.h>
#include <jpeglib.h>

namespace cc {

namespace {

struct ErrorManager : jpeg_error_mgr {
    ErrorManager()
    {
        jpeg_std_error(this);
        error_exit = [](j_common_ptr jpeg) {
            auto& self = static_cast<ErrorManager&>(*jpeg->err);
            self.format_message(jpeg, self.message);
            std::longjmp(self.exit, 1);
        };
        // If a file is cut short, libjpeg only warns, and fills the rest of the image with grey. Treat that as an
        // error, unless only the end marker is missing.
        emit_message = [](j_common_ptr jpeg, int) {
            auto& self = static_cast<ErrorManager&>(*jpeg->err);
            if (self.msg_code == JWRN_JPEG_EOF) self.isAtEnd = true;
            const bool lacksPixels = self.msg_code == JWRN_HIT_MARKER || self.msg_code == JWRN_MUST_RESYNC;
            if (self.isAtEnd && (lacksPixels || self.hasSeveralScans)) self.error_exit(jpeg);
        };
    }

    bool isAtEnd = false;           // of the file
    bool hasSeveralScans = false;   // then only the end marker proves that all scans are there
    std::jmp_buf exit;
    char message[JMSG_LENGTH_MAX] = "";
};

/// libjpeg calls this while it reads a file with several scans. Real files have about 10 of them, but thousands fit
/// into a small file, and each takes as long as another picture.
void refuseManyScans(j_common_ptr jpeg)
{
    if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number <= 100) return;
    auto& errors = static_cast<ErrorManager&>(*jpeg->err);
    std::strcpy(errors.message, "more than 100 scans");
    std::longjmp(errors.exit, 1);
}

/// Converts CMYK to RGB. Files with Adobe's marker store inverted values, others the amount of ink.
void mixInks(const JSAMPLE* inks, bool isLight, std::uint8_t* rgb, int width)
{
    for (int i = 0; i < width; ++i, inks += 4)
        for (int ink = 0; ink < 3; ++ink) {
            const int light = isLight ? inks[ink] : 255 - inks[ink], black = isLight ? inks[3] : 255 - inks[3];
            *rgb++ = (light * black + 127) / 255;
        }
}

// If there is an error, libjpeg leaves readPixels and writePixels by longjmp, so nothing in them may have a destructor.

void readPixels(
    jpeg_decompress_struct& jpeg, ErrorManager& errors, std::span<const std::uint8_t> file, Picture& picture)
{
    if (setjmp(errors.exit)) return;
    jpeg_create_decompress(&jpeg);
    jpeg_progress_mgr progress{refuseManyScans, 0, 0, 0, 0};
    jpeg.progress = &progress;
    jpeg_mem_src(&jpeg, file.data(), file.size());
    jpeg_read_header(&jpeg, true);
    errors.hasSeveralScans = jpeg_has_multiple_scans(&jpeg);
    const bool isGrey = jpeg.jpeg_color_space == JCS_GRAYSCALE;
    const bool isPrint = jpeg.jpeg_color_space == JCS_CMYK || jpeg.jpeg_color_space == JCS_YCCK;
    jpeg.out_color_space = isGrey ? JCS_GRAYSCALE : isPrint ? JCS_CMYK : JCS_RGB;
    if (!picture.allocate(jpeg.image_width, jpeg.image_height, isGrey ? PixelFormat::I8 : PixelFormat::RGB888))
        return void(std::strcpy(errors.message, badSize));
    jpeg_start_decompress(&jpeg);
    auto* memory = reinterpret_cast<j_common_ptr>(&jpeg);
    const JSAMPARRAY inks = isPrint ? jpeg.mem->alloc_sarray(memory, JPOOL_IMAGE, picture.width * 4, 1) : nullptr;
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = picture.pixels.getBytes() + std::size_t(jpeg.output_scanline) * picture.width * (isGrey ? 1 : 3);
        jpeg_read_scanlines(&jpeg, inks ? inks : &row, 1);
        if (inks) mixInks(*inks, jpeg.saw_Adobe_marker, row, picture.width);
    }
}

void writePixels(jpeg_compress_struct& jpeg, ErrorManager& errors, const std::uint8_t* pixels, int width, int height,
    int quality, unsigned char** file, unsigned long* size)
{
    if (setjmp(errors.exit)) return;
    jpeg_create_compress(&jpeg);
    jpeg_mem_dest(&jpeg, file, size);
    jpeg.image_width = width;
    jpeg.image_height = height;
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, true);
    jpeg.comp_info[0].h_samp_factor = jpeg.comp_info[0].v_samp_factor = 1;   // no chroma subsampling
    jpeg_start_compress(&jpeg, true);
    for (int y = 0; y < height; ++y) {
        JSAMPROW row = const_cast<JSAMPROW>(pixels + std::size_t(y) * width * 3);
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
}

}

Problem readJPEG(std::span<const std::uint8_t> file, const GPUFormats&, Picture& picture)
{
    jpeg_decompress_struct jpeg{};
    ErrorManager errors;
    jpeg.err = &errors;
    readPixels(jpeg, errors, file, picture);
    jpeg_destroy_decompress(&jpeg);
    return errors.message;
}

std::vector<std::uint8_t> writeJPEG(std::span<const std::uint8_t> pixels, int width, int height, int quality)
{
    jpeg_compress_struct jpeg{};
    ErrorManager errors;
    jpeg.err = &errors;
    unsigned char* file = nullptr;   // from malloc
    unsigned long size = 0;
    writePixels(jpeg, errors, pixels.data(), width, height, quality, &file, &size);
    jpeg_destroy_compress(&jpeg);
    std::vector<std::uint8_t> result;
    if (!*errors.message) result.assign(file, file + size);
    std::free(file);
    return result;
}

}
